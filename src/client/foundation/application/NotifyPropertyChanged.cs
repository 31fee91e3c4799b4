using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Foundation;

/// <summary>Base of records whose setters go through one place.</summary>
public abstract class NotifyPropertyChanged
{
    /// <summary>Stores the value, with the two actions before and after.</summary>
    protected void SetProperty<T>(ref T backingStore, T value, [CallerMemberName] string propertyName = "", Action<T>? onChanging = null, Action? onChanged = null)
    {
        VerifyCallerIsProperty(propertyName);
        onChanging?.Invoke(value);
        backingStore = value;
        onChanged?.Invoke();
    }

    /// <exception cref="InvalidOperationException">Somebody else than the property's setter has called.</exception>
    [Conditional("DEBUG"), MethodImpl(MethodImplOptions.NoInlining)]
    protected void VerifyCallerIsProperty(string propertyName)
    {
        var caller = new StackTrace().GetFrame(2)?.GetMethod()?.Name;
        if (caller != "set_" + propertyName) throw new InvalidOperationException($"Called SetProperty for {propertyName} from {caller}");
    }
}
