namespace Trelm.Engine;

/// <summary>The components that get a certain callback, such as OnFrame, in the order in which they were added.</summary>
sealed class CallList<T> where T : struct, ICallback
{
    Component?[] items = new Component?[64];
    int count, holes;
    bool walking;

    public void Add(Component component)
    {
        if (T.Slot(component) >= 0) return;
        if (count == items.Length) Array.Resize(ref items, count * 2);
        T.Slot(component) = count;
        items[count++] = component;
    }

    public void Remove(Component component)
    {
        ref var slot = ref T.Slot(component);
        if (slot < 0) return;
        items[slot] = null;
        slot = -1;
        holes++;
        if (!walking && holes > 64 && holes > count / 2) Close();
    }

    public void Run()
    {
        // A component that is added during this loop gets its first call in the next one.
        var end = count;
        walking = true;
        for (var i = 0; i < end; i++)
        {
            try
            {
                for (; i < end; i++)
                    if (items[i] is { } component) T.Call(component);
            }
            catch (Exception exception) { Log.Exception(exception); }
        }
        walking = false;
        if (holes > 0) Close();
    }

    void Close()
    {
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            if (items[i] is not { } component) continue;
            T.Slot(component) = kept;
            items[kept++] = component;
        }
        Array.Clear(items, kept, count - kept);
        count = kept;
        holes = 0;
    }
}
