namespace Trelm.Engine;

/// <summary>An asset on its way. Its result is the asset, followed by the parts that came with it.</summary>
public sealed class AssetRequest : AsyncOperation<EngineObject[]>
{
    readonly Bundle? bundle;
    readonly Bundle.Item? item;
    readonly Lock decoding = new();
    (AssetFile File, Func<EngineObject?> Make)? decoded;
    Exception? fault;

    /// <summary>What this one names: held until it is made, for nobody else may hold it yet.</summary>
    List<AssetRequest>? references;

    /// <summary>Requests that go on when this one is done.</summary>
    List<AssetRequest>? waiting;
    int missing;
    bool tried, asked;

    internal AssetRequest(Bundle bundle, Bundle.Item item) => (this.bundle, this.item) = (bundle, item);

    AssetRequest(EngineObject[] result) => Finish(result);

    internal static AssetRequest Done(EngineObject[] result) => new(result);

    /// <summary>The bytes that wait in memory to be made into an asset.</summary>
    internal int Size { get; private set; }

    /// <summary>The asset of this type; taking it early finishes the work at once.</summary>
    public T? Get<T>() where T : class => Bundle.Pick<T>(Result);

    /// <summary>Runs on whichever thread comes first; another one waits for it.</summary>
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

    /// <summary>Finishes, unless other assets that this one names have to come first.</summary>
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

    /// <summary>Also through others, or because it is the same: two that wait for each other would do so for ever.</summary>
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
