namespace Trelm.Engine;

/// <summary>For types whose running form differs from what a template holds.</summary>
public interface ISerialised
{
    /// <summary>Writes the running form into the serialised members.</summary>
    void BeforeCopy();

    /// <summary>Builds the running form from the serialised members.</summary>
    void AfterCopy();
}
