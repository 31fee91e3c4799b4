namespace Trelm.Engine;

/// <summary>
/// Implemented by types whose serialised members are not the state that they work with. The type converts one into the other.
/// </summary>
public interface ISerialised
{
    /// <summary>Called before the object is copied or filled from a file, to write its current state into the serialised members.</summary>
    void BeforeCopy();

    /// <summary>Called after the serialised members have been set, to build the state that the object works with.</summary>
    void AfterCopy();
}
