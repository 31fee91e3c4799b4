namespace Trelm.Content;

/// <summary>Ends the steps of an update with the error that the listeners are to hear.</summary>
sealed class UpdateFailure(VersionUpdateError error, object? detail) : Exception(error.ToString())
{
    public VersionUpdateError Error => error;
    public object? Detail => detail;
}
