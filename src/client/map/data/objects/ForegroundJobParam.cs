using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>
/// A job that shows or hides the decorations of a node. It waits in a queue until their templates are loaded and it is its turn.
/// </summary>
public sealed class ForegroundJobParam : ICoroutine, IReset, IDisposable
{
    /// <summary>Number of jobs for which there is room from the start.</summary>
    const int Capacity = 256;

    /// <summary>Maximum number of jobs that show decorations in one frame.</summary>
    const int ShownPerFrame = 10;

    /// <summary>Maximum number of jobs that hide decorations in one frame.</summary>
    const int HiddenPerFrame = 100;

    static CoroutineJobs? _displayCoroutines, _hideCoroutines;

    static ForegroundJobParam() => App.RunEnded += Destroy;

    public ForegroundCtrl? fctrl;
    public MapInfo? info;

    /// <summary>True to show the decorations, false to hide them.</summary>
    public bool isVisible;

    public int CoroutineWeight { get; set; } = 1;

    /// <summary>True when the templates of the decorations are loaded.</summary>
    public bool canExecute => fctrl is null || fctrl.IsForegroundLoad(info!);

    /// <summary>Returns the queue of the jobs that show decorations, or of those that hide them.</summary>
    public static CoroutineJobs GetCoroutines(bool visible) => visible
        ? _displayCoroutines ??= new((int)CoroutineManager.CoroutinePriority.DISPLAY_FOREGROUND, ShownPerFrame, Capacity)
        : _hideCoroutines ??= new((int)CoroutineManager.CoroutinePriority.HIDE_FOREGROUND, HiddenPerFrame, Capacity);

    /// <summary>
    /// Drops both queues at the end of a run, because the <see cref="CoroutineManager"/> that runs their jobs ends, too. Waiting jobs need
    /// no clean-up here: their controllers remove them.
    /// </summary>
    public static void Destroy()
    {
        _displayCoroutines = null;
        _hideCoroutines = null;
    }

    public static ForegroundJobParam Get() => ForegroundJobParamPool.Instance.Get();
    public static void Release(ForegroundJobParam job) => ForegroundJobParamPool.Instance.Release(job);

    /// <summary>Shows or hides the decorations, and releases the job.</summary>
    public void Execute()
    {
        fctrl?.SetVisible(this);
        Release(this);
    }

    public void Reset()
    {
        fctrl = null;
        isVisible = false;
    }

    public void Dispose() { }

    public sealed class ForegroundJobParamPool : ObjectPoolT<ForegroundJobParam, ForegroundJobParamPool>
    {
        public ForegroundJobParamPool() : base(Capacity) { }
    }
}
