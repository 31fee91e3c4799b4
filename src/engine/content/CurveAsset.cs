using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>A curve in a file of its own; all who name the file share it.</summary>
public sealed class CurveAsset : EngineObject
{
    // readers hold the curve only: it keeps its asset, so that later readers find the same one
    static readonly ConditionalWeakTable<Curve, CurveAsset> holders = [];

    public CurveAsset(Curve curve) => holders.Add(Curve = curve, this);

    public Curve Curve { get; }

    /// <summary>Reads what a curve field of a template would hold.</summary>
    sealed class Importer : IImporter
    {
        public string Kind => "curve";
        public IReadOnlyList<string> Extensions => [".curve"];

        public Func<EngineObject?> Read(AssetFile file)
        {
            var curve = file.Read<Curve>(file.Json)!;
            return () => new CurveAsset(curve);
        }
    }
}
