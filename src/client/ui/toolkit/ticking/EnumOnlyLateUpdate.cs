namespace Trelm.UI.Kivu;

/// <summary>Selects components that are ticked only in the late update phase.</summary>
public sealed class EnumOnlyLateUpdate : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.LateUpdate;
}
