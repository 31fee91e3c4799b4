using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>A curve that has a file of its own. Everything that refers to the file shares the same curve.</summary>
public sealed class CurveAsset : EngineObject
{
    // Users keep a reference to the curve only, not to this asset. This table keeps the asset in memory as long as its curve, so that later
    // users get the same curve.
    static readonly ConditionalWeakTable<Curve, CurveAsset> assetOfCurve = [];

    public CurveAsset(Curve curve)
    {
        Curve = curve;
        assetOfCurve.Add(curve, this);
    }

    public Curve Curve { get; }

    /// <summary>Reads curve files, which are written like the curves in a template.</summary>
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
