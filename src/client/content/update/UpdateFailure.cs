namespace Trelm.Content;

/// <summary>Exception that ends an update. It contains the error that <see cref="VersionUpdateSystem.ErrorEvent"/> reports.</summary>
sealed class UpdateFailure(VersionUpdateError error, object? detail) : Exception(error.ToString())
{
    public VersionUpdateError Error => error;
    public object? Detail => detail;
}
