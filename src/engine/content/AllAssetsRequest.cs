namespace Trelm.Engine;

/// <summary>Loads all assets of one type from a bundle in the background.</summary>
sealed class AllAssetsRequest<T> : AsyncOperation<List<T>> where T : class
{
    readonly AssetRequest[] requests;

    /// <summary>Number of assets that are still being loaded.</summary>
    int unfinishedCount;

    public AllAssetsRequest(Bundle bundle)
    {
        requests = [.. bundle.AssetNames.Select(bundle.LoadAsync)];
        unfinishedCount = requests.Length;
        if (unfinishedCount == 0) Finish([]);
        foreach (var request in requests) request.Completed += OnRequestCompleted;
    }

    public override float Progress => requests.Length == 0 ? 1f : 1f - (float)unfinishedCount / requests.Length;

    void OnRequestCompleted(AsyncOperation request)
    {
        unfinishedCount--;
        // This operation is done already if its result was read before all assets had been loaded.
        if (unfinishedCount == 0 && !IsDone) Finish(FinishNow());
    }

    protected override List<T> FinishNow() => [.. requests.SelectMany(request => request.Result).OfType<T>()];
}
