namespace Trelm.Engine;

/// <summary>The moments during a camera's drawing at which attached command buffers run.</summary>
public enum CameraMoment { BeforeOpaque, AfterOpaque, AfterAll }
