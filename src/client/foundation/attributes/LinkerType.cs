namespace Trelm.Foundation;

/// <summary>
/// The kinds of assets that a soft link can refer to. A soft link is a field that stores the path of an asset instead of the asset itself.
/// </summary>
public enum LinkerType { Object = 0, GameObject = 1, Texture2D = 2, Material = 3, Shader = 4, Model = 5, Animation = 6 }
