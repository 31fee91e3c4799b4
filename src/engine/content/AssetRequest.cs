namespace Trelm.Engine;

/// <summary>
/// An asset that is being loaded without blocking. The result is the asset, followed by further assets from the same file.
/// </summary>
public sealed class AssetRequest : AsyncOperation<EngineObject[]>
{
    readonly Bundle? bundle;
    readonly Bundle.Item? item;
    readonly Lock decodingLock = new();

    /// <summary>The decoded file and the function that makes the asset from it. Null before decoding, and if that failed.</summary>
    (AssetFile File, Func<EngineObject?> Make)? decoded;

    /// <summary>The reason why decoding failed.</summary>
    Exception? error;

    /// <summary>
    /// The requests for the assets that this file mentions. Keeping them here keeps their assets in memory until this asset is made,
    /// because nobody else may refer to them yet.
    /// </summary>
    List<AssetRequest>? references;

    /// <summary>Requests of assets that mention this one, and wait for it.</summary>
    List<AssetRequest>? waitingRequests;

    /// <summary>Number of requests for which this one waits.</summary>
    int missingCount;

    /// <summary>True once decoding has been tried, with success or not.</summary>
    bool wasDecoded;

    /// <summary>True once the assets that the file mentions have been requested.</summary>
    bool hasRequestedReferences;

    internal AssetRequest(Bundle bundle, Bundle.Item item)
    {
        this.bundle = bundle;
        this.item = item;
    }

    AssetRequest(EngineObject[] result) => Finish(result);

    internal static AssetRequest Done(EngineObject[] result) => new(result);

    /// <summary>Number of bytes that the decoded file takes in memory until its asset is made.</summary>
    internal int Size { get; private set; }

    /// <summary>Returns the asset of this type. If it is not loaded yet, this loads it at once.</summary>
    public T? Get<T>() where T : class => Bundle.Pick<T>(Result);

    /// <summary>
    /// Reads and decodes the file, unless this has been done. Any thread may call this; a second one waits for the first.
    /// </summary>
    internal void Decode()
    {
        lock (decodingLock)
        {
            if (wasDecoded) return;
            wasDecoded = true;
            try
            {
                decoded = bundle!.Decode(item!);
                Size = decoded.Value.File.Size;
            }
            catch (Exception exception) { error = exception; }
        }
    }

    /// <summary>Makes the asset, unless it has to wait for other assets that its file mentions.</summary>
    internal void Continue()
    {
        if (IsDone) return;
        if (!hasRequestedReferences && decoded is { } ready) RequestReferences(ready.File);
        // Reading the result makes the asset.
        if (missingCount == 0) _ = Result;
    }

    /// <summary>Requests all assets that the file mentions, and waits for those that are not loaded yet.</summary>
    void RequestReferences(AssetFile file)
    {
        hasRequestedReferences = true;
        foreach (var path in file.References)
        {
            if (Bundle.FindBundleOf(path) is not { } bundleOfReference) continue;
            var reference = bundleOfReference.LoadAsync(path);
            references ??= [];
            references.Add(reference);
            if (reference.IsDone || IsNeededBy(reference)) continue;
            reference.waitingRequests ??= [];
            reference.waitingRequests.Add(this);
            missingCount++;
        }
    }

    /// <summary>
    /// True if the other request waits for this one, directly or through others, or if both are the same. Waiting for that request would
    /// never end.
    /// </summary>
    bool IsNeededBy(AssetRequest other)
    {
        if (other == this) return true;
        foreach (var waitingRequest in waitingRequests ?? [])
            if (waitingRequest.IsNeededBy(other)) return true;
        return false;
    }

    protected override EngineObject[] FinishNow()
    {
        Decode();
        item!.Pending = null;
        EngineObject[] result = [];
        if (bundle != null)
        {
            try
            {
                if (decoded is var (file, make)) result = bundle.Make(item, file, make);
                else bundle.Report(item, error!);
            }
            catch (Exception exception) { bundle.Report(item, exception); }
        }
        decoded = null;
        references = null;
        foreach (var waitingRequest in waitingRequests ?? [])
        {
            waitingRequest.missingCount--;
            if (waitingRequest.missingCount == 0) LoadQueue.Return(waitingRequest);
        }
        return result;
    }
}
