namespace Trelm.Engine;

/// <summary>
/// Implemented by types that are stored in another form than they are used in, for example a dictionary that is stored as a list of keys
/// and a list of values. The type converts one form into the other.
/// </summary>
public interface ISerialised
{
    /// <summary>
    /// Called to write the current content into the serialised members, before these are copied or some of them are set from a file.
    /// Members that the file leaves out then keep the current content.
    /// </summary>
    void BeforeCopy();

    /// <summary>Called after the serialised members have been set, to convert them into the form in which they are used.</summary>
    void AfterCopy();
}
