namespace Trelm.Engine;

/// <summary>The kind of system that a build runs on.</summary>
public enum RuntimePlatform { Linux, Windows, MacOs, Android, IPhone, WebGl }
