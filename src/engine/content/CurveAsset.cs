using System.Runtime.CompilerServices;

namespace Trelm.Engine;

/// <summary>A curve with a file of its own, so that several assets can share it.</summary>
public sealed class CurveAsset : EngineObject
{
    /// <summary>
    /// Keeps each asset in memory as long as its curve. The users of a curve refer only to the curve, so the asset could be collected
    /// earlier, and later users would get another curve.
    /// </summary>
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
