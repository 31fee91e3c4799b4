namespace Trelm.Engine;

/// <summary>The kind of operating system that the program runs on.</summary>
public enum RuntimePlatform { Linux, Windows, MacOs, Android, IPhone, WebGl }
