using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Foundation;

/// <summary>Base of records whose property setters all use <see cref="SetProperty"/>.</summary>
public abstract class NotifyPropertyChanged
{
    /// <summary>Stores a new value. Calls one action before and one after that.</summary>
    protected void SetProperty<T>(
        ref T backingStore, T value, [CallerMemberName] string propertyName = "", Action<T>? onChanging = null, Action? onChanged = null)
    {
        VerifyCallerIsProperty(propertyName);
        onChanging?.Invoke(value);
        backingStore = value;
        onChanged?.Invoke();
    }

    /// <exception cref="InvalidOperationException">The caller is not the setter of the property.</exception>
    [Conditional("DEBUG"), MethodImpl(MethodImplOptions.NoInlining)]
    protected void VerifyCallerIsProperty(string propertyName)
    {
        // Frame 0 is this method, frame 1 is SetProperty, and frame 2 is the method that has called SetProperty.
        var caller = new StackTrace().GetFrame(2)?.GetMethod()?.Name;
        if (caller != "set_" + propertyName) throw new InvalidOperationException($"Called SetProperty for {propertyName} from {caller}");
    }
}
