namespace Trelm.Engine;

/// <summary>An object that stores its own index in the <see cref="Siblings{T}"/> list that contains it.</summary>
interface ISibling
{
    int Index { get; set; }
}
