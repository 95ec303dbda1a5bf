// What meshes are made of: the numbers that vertices carry, and by which the shaders know them. Builders and
// shaders read this one list. `surfaceOf` in materials.hlsl tells what each looks like, by runs of
// neighbours.
#ifndef MATERIALS

// clang-format off
#define MATERIALS(ROW)                                                          \
    ROW(TileGround,        0)                                                   \
    /* Stone and earth */                                                       \
    ROW(RoughStone,        1.09)                                                \
    ROW(DressedStone,      1.122)                                               \
    ROW(SlabSide,          1.127)                                               \
    ROW(Matte,             1.167)    /* earth, ash, limewash */                 \
    ROW(SlabTop,           1.173)                                               \
    ROW(SlabInlay,         1.174)                                               \
    /* Paint and wood */                                                        \
    ROW(Paint,             1.18)                                                \
    ROW(PaintedInlay,      1.184)                                               \
    ROW(Timber,            1.26)                                                \
    ROW(BoatPaint,         1.264)    /* of all that moves */                    \
    ROW(ShutterSlat,       1.271)                                               \
    ROW(StairTread,        1.274)                                               \
    ROW(StairRiser,        1.276)                                               \
    ROW(LeftHandrail,      1.278)                                               \
    ROW(RightHandrail,     1.279)                                               \
    ROW(HeavyTimber,       1.281)                                               \
    /* Cloth */                                                                 \
    ROW(Rug,               1.312)                                               \
    ROW(Cloth,             1.33)                                                \
    ROW(Canvas,            1.334)    /* of boats, kites and awnings */          \
    ROW(BedThrow,          1.338)                                               \
    ROW(RoofCloth,         1.342)                                               \
    ROW(SternBanner,       1.353)    /* the shaders wave it */                  \
    /* Water of basins and runnels */                                           \
    ROW(RunnelWater,       1.378)                                               \
    ROW(CascadeWater,      1.392)                                               \
    ROW(BasinWater,        1.42)                                                \
    ROW(SpillingWater,     1.442)                                               \
    ROW(FountainJet,       1.453)                                               \
    /* Floors, roofs, animals */                                                \
    ROW(Paving,            1.49)                                                \
    ROW(RoofTiles,         1.61)                                                \
    ROW(Fur,               1.715)    /* and feathers */                         \
    /* Metal: cold colours are enamel and slate, up to BoatMetal */             \
    ROW(Metal,             2.08)                                                \
    ROW(BoatMetal,         2.12)                                                \
    ROW(SlatEdge,          2.179)                                               \
    ROW(Polished,          2.2)                                                 \
    ROW(Enamel,            2.241)                                               \
    ROW(HungBell,          2.246)    /* the shaders swing it ... */             \
    ROW(SpeedNeedle,       2.289)    /* ... and turn the needles */             \
    ROW(HeightNeedle,      2.319)                                               \
    ROW(WheelMetal,        2.36)                                                \
    ROW(WheelAccent,       2.388)                                               \
    /* Lamps and jewels */                                                      \
    ROW(FirstJewel,        2.51)                                                \
    ROW(SecondJewel,       2.56)                                                \
    ROW(ThirdJewel,        2.61)                                                \
    ROW(BoatLamp,          2.73)                                                \
    ROW(StepLantern,       2.746)                                               \
    ROW(Glow,              2.79)     /* the hall's lamp glass, oil and flames */ \
    ROW(TerraceLamp,       3)                                                   \
    ROW(WickFlame,         3.01)                                                \
    ROW(RainHouseGlass,    3.125)    /* lit in the site's colour */             \
    ROW(WindStepsGlass,    3.25)                                                \
    ROW(FoldCampGlass,     3.375)                                               \
    /* Clothes, and what burns close by */                                      \
    ROW(Weave,             3.52)                                                \
    ROW(GoldThread,        3.57)                                                \
    ROW(WovenStripe,       3.63)                                                \
    ROW(SoftFlame,         3.655)    /* behind paper, or in the hand */         \
    /* What grows, and stones */                                                \
    ROW(Bark,              4)                                                   \
    ROW(GreenLeaf,         4.78)                                                \
    ROW(Litter,            5.12)                                                \
    ROW(BoulderStone,      6)                                                   \
    /* Water of the land, which tiles draw apart */                             \
    ROW(RiverWater,        7)        /* and tarns */                            \
    ROW(ChannelWater,      7.03125)                                             \
    ROW(StreamWater,       7.0625)                                              \
    ROW(FallingWater,      7.25)                                                \
    ROW(FlyingFoam,        8)                                                   \
    /* Small things near the eye */                                             \
    ROW(SaplingWindow,     8.1)      /* of paper; saplings stand behind it */   \
    ROW(PaperWindow,       8.16)                                                \
    ROW(SmallFitting,      8.25)                                                \
    ROW(SmallLamp,         8.31)                                                \
    ROW(AlarmLamp,         8.33)                                                \
    ROW(RunningWater,      8.41)                                                \
    ROW(WaterSheet,        8.43)                                                \
    ROW(WaterSpray,        8.45)                                                \
    ROW(SaplingLeaf,       8.6)      /* plus and minus AcrossBlade */           \
    ROW(SaplingPetal,      8.78)                                                \
    /* Cards of leaves: LeafCard and the number of their painting, 0 to 10 */   \
    ROW(LeafCard,          9)                                                   \
    ROW(FirstNearLeaf,     12)       /* these are drawn close by only */        \
    ROW(LastNearLeaf,      15)
#define SPRITES(ROW)                                                            \
    ROW(RainDrop,          9)        /* have a mesh and a program of their own */ \
    ROW(AshFlake,          10)                                                  \
    ROW(LightningBolt,     11)                                                  \
    ROW(LampHalo,          11.5)
#define MATERIAL_STEPS(ROW)                                                     \
    ROW(AcrossBlade,       0.066)    /* from the midrib to the edge */          \
    ROW(Outdoors,          12)       /* is added to what rain and ash reach */
// clang-format on

#ifdef __cplusplus
#define NAMED_NUMBER(name, number) inline constexpr double name = number;
#else
#define NAMED_NUMBER(name, number) static const float name = number;
#endif
MATERIALS(NAMED_NUMBER)
SPRITES(NAMED_NUMBER)
MATERIAL_STEPS(NAMED_NUMBER)
#undef NAMED_NUMBER

#endif
