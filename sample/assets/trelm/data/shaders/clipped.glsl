// stands before clip.glsl in the form of a shader that a panel cuts by one region
#define CLIPS 1
