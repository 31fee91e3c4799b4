namespace Trelm.Engine;

/// <summary>What the pointer does to an object. The selected object gets <see cref="StaySelected"/> in every frame.</summary>
public enum PointerMoment { Enter, Exit, Down, Up, Click, Select, StaySelected }
