namespace Trelm.UI.Kivu;

/// <summary>Selects components that are ticked only in the update phase.</summary>
public sealed class EnumOnlyUpdate : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.Update;
}
