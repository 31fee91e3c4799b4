using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Trelm.Foundation;

/// <summary>
/// Base of records whose property setters call <see cref="SetProperty"/>, so that they can run code before and after each change.
/// </summary>
public abstract class NotifyPropertyChanged
{
    /// <summary>
    /// Stores the new value of a property. Calls <paramref name="onChanging"/> before this and <paramref name="onChanged"/> after it.
    /// </summary>
    protected void SetProperty<T>(
        ref T backingStore, T value, [CallerMemberName] string propertyName = "", Action<T>? onChanging = null, Action? onChanged = null)
    {
        VerifyCallerIsProperty(propertyName);
        onChanging?.Invoke(value);
        backingStore = value;
        onChanged?.Invoke();
    }

    /// <summary>Checks in debug builds that <see cref="SetProperty"/> was called by the setter of the named property.</summary>
    /// <exception cref="InvalidOperationException">The caller is not the setter of the property.</exception>
    [Conditional("DEBUG"), MethodImpl(MethodImplOptions.NoInlining)]
    protected void VerifyCallerIsProperty(string propertyName)
    {
        // Frame 0 is this method, frame 1 is SetProperty, and frame 2 is the method that has called SetProperty.
        var caller = new StackTrace().GetFrame(2)?.GetMethod()?.Name;
        if (caller != "set_" + propertyName) throw new InvalidOperationException($"Called SetProperty for {propertyName} from {caller}");
    }
}
