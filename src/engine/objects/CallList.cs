namespace Trelm.Engine;

/// <summary>The components that get a certain callback, such as OnFrame, in the order in which they were added.</summary>
/// <typeparam name="T">The callback that <see cref="Run"/> calls.</typeparam>
sealed class CallList<T> where T : struct, ICallback
{
    /// <summary>
    /// Removing a component closes the gaps only if there are more than this. Fewer gaps wait for the next <see cref="Run"/>.
    /// </summary>
    const int MinGaps = 64;

    /// <summary>The components. A removed component leaves a gap (null) until the gaps are closed.</summary>
    Component?[] items = new Component?[64];

    /// <summary>Number of used items in the array, including the gaps.</summary>
    int count;

    int gapCount;
    bool isRunning;

    /// <summary>Adds a component, unless the list contains it already.</summary>
    public void Add(Component component)
    {
        if (T.Slot(component) >= 0) return;
        if (count == items.Length) Array.Resize(ref items, count * 2);
        T.Slot(component) = count;
        items[count++] = component;
    }

    /// <summary>
    /// Removes a component, if the list contains it. This only leaves a gap, because the list may be running its callbacks.
    /// </summary>
    public void Remove(Component component)
    {
        ref var slot = ref T.Slot(component);
        if (slot < 0) return;
        items[slot] = null;
        slot = -1;
        gapCount++;
        var hasManyGaps = gapCount > MinGaps && gapCount > count / 2;
        if (hasManyGaps && !isRunning) CloseGaps();
    }

    /// <summary>Runs the callback of all components.</summary>
    public void Run()
    {
        // A component that is added during this loop gets its first call in the next one.
        var end = count;
        isRunning = true;
        // PERF: The inner loop runs all callbacks in a single try block. After an exception, the outer loop enters the block again and
        // continues with the next component.
        for (var i = 0; i < end; i++)
        {
            try
            {
                for (; i < end; i++)
                    if (items[i] is { } component) T.Call(component);
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
        isRunning = false;
        if (gapCount > 0) CloseGaps();
    }

    /// <summary>Moves the components towards the start of the array, into the gaps, and tells each component its new index.</summary>
    void CloseGaps()
    {
        var keptCount = 0;
        for (var i = 0; i < count; i++)
        {
            if (items[i] is not { } component) continue;
            T.Slot(component) = keptCount;
            items[keptCount++] = component;
        }
        Array.Clear(items, keptCount, count - keptCount);
        count = keptCount;
        gapCount = 0;
    }
}
