namespace Trelm.Engine;

/// <summary>
/// The actions of the pointer (a finger or the mouse) on an object. The object with the input focus is selected, and gets
/// <see cref="StaySelected"/> in every frame.
/// </summary>
public enum PointerMoment { Enter, Exit, Down, Up, Click, Select, StaySelected }
