namespace Trelm.Engine;

/// <summary>
/// Implemented by types whose serialised members are not the state that they work with. The type converts one into the other.
/// </summary>
public interface ISerialised
{
    /// <summary>
    /// Called to write the current state into the serialised members, before these are copied or some of them are set from a file. Members
    /// that the file leaves out then keep the current state.
    /// </summary>
    void BeforeCopy();

    /// <summary>Called after the serialised members have been set, to build the state that the object works with.</summary>
    void AfterCopy();
}
