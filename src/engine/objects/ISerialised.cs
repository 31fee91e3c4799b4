namespace Trelm.Engine;

/// <summary>For types that work with other fields than those that are saved in templates.</summary>
public interface ISerialised
{
    /// <summary>Called before the object is copied or filled from a file, to write its current state into the serialised members.</summary>
    void BeforeCopy();

    /// <summary>Called after the serialised members have been set, to build the state that the object works with.</summary>
    void AfterCopy();
}
