namespace Trelm.Engine;

/// <summary>Remembers its place among its siblings.</summary>
interface ISibling
{
    int Place { get; set; }
}
