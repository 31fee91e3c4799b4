namespace Trelm.Engine;

/// <summary>When a pixel is drawn, by comparing its depth with what is there. Materials set it by number too.</summary>
public enum DepthTest : byte { Off, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always }
