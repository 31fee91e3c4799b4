namespace Trelm.UI.Kivu;

/// <summary>Selects the phases in which a type of components is ticked. This base class selects none.</summary>
public class EnumUpdate
{
    public virtual UpdateType GetUpdateType() => UpdateType.None;
}
