namespace Trelm.Map;

/// <summary>A tag that map makers can add to nodes.</summary>
public sealed class Tag
{
    public string name = "";
    public int id = 1;
    public Texture2D? icon;
    public string type = "";
}
