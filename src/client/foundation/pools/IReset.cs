namespace Trelm.Foundation;

/// <summary>An object that a pool resets before it is used again.</summary>
public interface IReset
{
    void Reset();
}
