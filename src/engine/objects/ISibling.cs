namespace Trelm.Engine;

/// <summary>An object that stores its own index in a list of <see cref="Siblings{T}"/>.</summary>
interface ISibling
{
    int Index { get; set; }
}
