namespace Trelm.Engine;

/// <summary>
/// An asset that is being loaded in the background. The result contains the asset, followed by the other assets from the same file.
/// </summary>
public sealed class AssetRequest : AsyncOperation<EngineObject[]>
{
    readonly Bundle? bundle;
    readonly Bundle.Item? item;
    readonly Lock decodingLock = new();

    /// <summary>
    /// The decoded file, and the function that makes the asset from it. Null if the file is not decoded yet, or is damaged.
    /// </summary>
    (AssetFile File, Func<EngineObject?> Make)? decoded;

    /// <summary>The reason why decoding failed.</summary>
    Exception? error;

    /// <summary>
    /// The requests for the assets that this file refers to. Without these references, the garbage collector could free their assets before
    /// this asset is made.
    /// </summary>
    List<AssetRequest>? references;

    /// <summary>The requests that wait until this one is done, because their files refer to this asset.</summary>
    List<AssetRequest>? waitingRequests;

    /// <summary>Number of requests that this one is waiting for.</summary>
    int missingCount;

    /// <summary>True as soon as <see cref="Decode"/> has begun, even if it fails.</summary>
    bool wasDecoded;

    /// <summary>True once the assets that the file mentions have been requested.</summary>
    bool hasRequestedReferences;

    internal AssetRequest(Bundle bundle, Bundle.Item item)
    {
        this.bundle = bundle;
        this.item = item;
    }

    AssetRequest(EngineObject[] result) => Finish(result);

    /// <summary>Returns a request that is already done, for an asset that is loaded.</summary>
    internal static AssetRequest Done(EngineObject[] result) => new(result);

    /// <summary>Number of bytes that the decoded file takes in memory until its asset is made.</summary>
    internal int Size { get; private set; }

    /// <summary>
    /// Returns the asset if it has this type, or else another asset of this type from the same file. If the file is not loaded yet, this
    /// blocks until it is.
    /// </summary>
    public T? Get<T>() where T : class => Bundle.Pick<T>(Result);

    /// <summary>
    /// Reads and decodes the file, unless this has been done. Can be called on any thread. If another thread is already decoding, this
    /// waits for it.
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

    /// <summary>
    /// Makes the asset, unless it has to wait for other assets that its file refers to. Called on the main thread after decoding, and again
    /// when the last of those assets is loaded.
    /// </summary>
    internal void Continue()
    {
        if (IsDone) return;
        if (!hasRequestedReferences && decoded is { } ready) RequestReferences(ready.File);
        // Reading the result makes the asset.
        if (missingCount == 0) _ = Result;
    }

    /// <summary>Requests all assets that the file refers to, and waits for those that are not loaded yet.</summary>
    void RequestReferences(AssetFile file)
    {
        hasRequestedReferences = true;
        foreach (var path in file.References)
        {
            if (Bundle.FindBundleOf(path) is not { } bundleOfReference) continue;
            var reference = bundleOfReference.LoadAsync(path);
            references ??= [];
            references.Add(reference);
            // If the other request waits for this one, don't wait for it as well: both would never end.
            if (reference.IsDone || IsNeededBy(reference)) continue;
            reference.waitingRequests ??= [];
            reference.waitingRequests.Add(this);
            missingCount++;
        }
    }

    /// <summary>Returns true when the other request is this one, or waits for it directly or through further requests.</summary>
    bool IsNeededBy(AssetRequest other)
    {
        if (other == this) return true;
        foreach (var waitingRequest in waitingRequests ?? [])
            if (waitingRequest.IsNeededBy(other)) return true;
        return false;
    }

    /// <summary>
    /// Makes the assets and continues the requests that have waited for them. Decodes the file first if this has not been done.
    /// </summary>
    protected override EngineObject[] FinishNow()
    {
        Decode();
        item!.Pending = null;
        // If the bundle has been closed since the request, it equals null, and the result stays empty.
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
            if (waitingRequest.missingCount == 0) LoadQueue.Resume(waitingRequest);
        }
        return result;
    }
}
