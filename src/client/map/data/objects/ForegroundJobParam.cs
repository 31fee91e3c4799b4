using Trelm.Foundation;

namespace Trelm.Map;

/// <summary>The wish to show a node's decorations. It waits for its turn and for their templates.</summary>
public sealed class ForegroundJobParam : ICoroutine, IReset, IDisposable
{
    const int Capacity = 256, ShownPerFrame = 10, HiddenPerFrame = 100;

    static CoroutineJobs? _displayCoroutines, _hideCoroutines;

    static ForegroundJobParam() => App.RunEnded += Destroy;

    public ForegroundCtrl? fctrl;
    public MapInfo? info;

    /// <summary>Shows them, or hides them.</summary>
    public bool isVisible;

    public int CoroutineWeight { get; set; } = 1;

    public bool canExecute => fctrl is null || fctrl.IsForegroundLoad(info!);

    /// <summary>The jobs that show, or those that hide.</summary>
    public static CoroutineJobs GetCoroutines(bool visible) => visible
        ? _displayCoroutines ??= new((int)CoroutineManager.CoroutinePriority.DISPLAY_FOREGROUND, ShownPerFrame, Capacity)
        : _hideCoroutines ??= new((int)CoroutineManager.CoroutinePriority.HIDE_FOREGROUND, HiddenPerFrame, Capacity);

    /// <summary>Forgets both lists, together with the runner that knows them: what goes with a world takes back its own wishes.</summary>
    public static void Destroy() => _displayCoroutines = _hideCoroutines = null;

    public static ForegroundJobParam Get() => ForegroundJobParamPool.Instance.Get();
    public static void Release(ForegroundJobParam job) => ForegroundJobParamPool.Instance.Release(job);

    public void Execute()
    {
        fctrl?.SetVisible(this);
        Release(this);
    }

    public void Reset() => (fctrl, isVisible) = (null, false);
    public void Dispose() { }

    public sealed class ForegroundJobParamPool : ObjectPoolT<ForegroundJobParam, ForegroundJobParamPool>
    {
        public ForegroundJobParamPool() : base(Capacity) { }
    }
}
