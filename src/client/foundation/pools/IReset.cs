namespace Trelm.Foundation;

/// <summary>Something a pool returns to its initial state before it is used again.</summary>
public interface IReset
{
    void Reset();
}
