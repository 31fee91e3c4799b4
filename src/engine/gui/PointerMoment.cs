namespace Trelm.Engine;

/// <summary>What the pointer does to an object. Who is selected hears so in every frame.</summary>
public enum PointerMoment { Enter, Exit, Down, Up, Click, Select, StaySelected }
