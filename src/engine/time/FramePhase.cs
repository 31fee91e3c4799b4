namespace Trelm.Engine;

/// <summary>The steps of one frame, in their order.</summary>
public enum FramePhase { Input, Update, FixedStep, Routines, Animation, LateUpdate, Panels, OffScreen, Render, EndOfFrame, Destroy }
