namespace Trelm.Engine;

/// <summary>Loads all assets of one type from a bundle without blocking.</summary>
sealed class AllAssetsRequest<T> : AsyncOperation<List<T>> where T : class
{
    readonly AssetRequest[] requests;
    int left;

    public AllAssetsRequest(Bundle bundle)
    {
        requests = [.. bundle.AssetNames.Select(bundle.LoadAsync)];
        left = requests.Length;
        if (left == 0) Finish([]);
        foreach (var request in requests) request.Completed += done => { if (--left == 0 && !IsDone) Finish(FinishNow()); };
    }

    public override float Progress => requests.Length == 0 ? 1f : 1f - (float)left / requests.Length;

    protected override List<T> FinishNow() => [.. requests.SelectMany(request => request.Result).OfType<T>()];
}
