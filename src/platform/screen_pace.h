// A desktop that hides a Wayland window stops asking for its pictures, and presenting another one would then
// hold the program until the window is seen again.
#pragma once

#include <memory>

class ScreenPace {
  public:
    explicit ScreenPace(void* window);  // an SDL_Window*
    ~ScreenPace();

    // Right before a picture is presented.
    void expectPicture();
    void forgetPicture();  // it never got there
    // False when the desktop has not taken up the last picture within so many seconds. Always true elsewhere
    // than on Wayland.
    bool lastPictureTaken(double seconds);

  private:
    struct Inside;
    std::unique_ptr<Inside> in;  // on Wayland only
};
