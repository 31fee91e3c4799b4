namespace Trelm.UI.Kivu;

/// <summary>In the update phase.</summary>
public sealed class EnumOnlyUpdate : EnumUpdate
{
    public override UpdateType GetUpdateType() => UpdateType.Update;
}
