namespace Trelm.Engine;

/// <summary>When, within a camera's picture, a command buffer runs.</summary>
public enum CameraMoment { BeforeOpaque, AfterOpaque, AfterAll }
