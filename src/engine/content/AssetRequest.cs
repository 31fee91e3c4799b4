namespace Trelm.Engine;

/// <summary>
/// An asset that is being loaded without blocking. The result is the asset, followed by further assets from the same file.
/// </summary>
public sealed class AssetRequest : AsyncOperation<EngineObject[]>
{
    readonly Bundle? bundle;
    readonly Bundle.Item? item;
    readonly Lock decoding = new();
    (AssetFile File, Func<EngineObject?> Make)? decoded;
    Exception? fault;

    /// <summary>
    /// The requests for the assets that this file mentions. Keeping them here keeps their assets in memory until this asset is made,
    /// because nobody else may refer to them yet.
    /// </summary>
    List<AssetRequest>? references;

    /// <summary>Requests of assets that mention this one, and wait for it.</summary>
    List<AssetRequest>? waiting;
    int missing;
    bool tried, asked;

    internal AssetRequest(Bundle bundle, Bundle.Item item) => (this.bundle, this.item) = (bundle, item);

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
        lock (decoding)
        {
            if (tried) return;
            tried = true;
            try
            {
                decoded = bundle!.Decode(item!);
                Size = decoded.Value.File.Size;
            }
            catch (Exception exception) { fault = exception; }
        }
    }

    /// <summary>Makes the asset, unless it has to wait for other assets that its file mentions.</summary>
    internal void Continue()
    {
        if (IsDone) return;
        if (!asked && decoded is { } ready) AskForReferences(ready.File);
        if (missing == 0) _ = Result;
    }

    void AskForReferences(AssetFile file)
    {
        asked = true;
        foreach (var path in file.References)
        {
            if (Bundle.Holder(path) is not { } holder) continue;
            var reference = holder.LoadAsync(path);
            (references ??= []).Add(reference);
            if (reference.IsDone || IsNeededBy(reference)) continue;
            (reference.waiting ??= []).Add(this);
            missing++;
        }
    }

    /// <summary>
    /// True if the other request waits for this one, directly or through others, or if both are the same. Waiting for that request would
    /// never end.
    /// </summary>
    bool IsNeededBy(AssetRequest other)
    {
        if (other == this) return true;
        foreach (var next in waiting ?? [])
            if (next.IsNeededBy(other)) return true;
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
                else bundle.Report(item, fault!);
            }
            catch (Exception exception) { bundle.Report(item, exception); }
        }
        (decoded, references) = (null, null);
        foreach (var other in waiting ?? [])
            if (--other.missing == 0) LoadQueue.Return(other);
        return result;
    }
}
