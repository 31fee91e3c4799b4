using System.Globalization;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows changes of a campaign map that scripts make in the real game. The steps run up to the next empty line, and the space bar
/// continues.
/// </summary>
sealed class CampaignStage : Component
{
    /// <summary>
    /// How fast the colour of a conqueror spreads over a region, in units per second, and how thin the coloured edge of a region is.
    /// </summary>
    const float Spread = 100f, Wash = 3f;

    int next;
    CampaignAreaComp? taken;
    Color winner;
    float reach;

    /// <summary>The changes, one per line: a command of <see cref="Do"/>, the name of a region or unit, and the arguments.</summary>
    public List<string> steps = [];

    protected override void OnStarted() => Play();

    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) Play();
        if (taken == null) return;
        reach += Spread * Clock.Delta;
        taken.areaPB.SetFloat(MapShader.Scale, reach);
        taken.areaPB.SetColor(MapShader.Color2, winner);
        taken.areaMesh!.SetBlock(taken.areaPB);
    }

    void Play()
    {
        while (next < steps.Count && steps[next++] is { Length: > 0 } line) Do(line);
    }

    void Do(string line)
    {
        switch (line.Split(' '))
        {
            case ["region", var name, var color]:
                var region = Find<CampaignAreaComp>(name);
                region.SetAreaMeshPropertyBlock(Paint(color), Wash);
                for (var i = 0; i < region.m_AreaLineMesh.Count; i++) region.SetLinePropertyBlock(i, Paint("#F2E6BD"));
                break;
            case ["unit", var name, var color]: Find<CampaignUnitComp>(name).SetColor(Paint(color)); break;
            case ["truck", var name]: Find<CampaignAreaComp>(name).PlaytruckAnim(); break;
            // The colour spreads from the side on which the conqueror enters the region, given by x and z.
            case ["take", var name, var color, var x, var z]:
                (taken, winner, reach) = (Find<CampaignAreaComp>(name), Paint(color), 0f);
                (taken.MatAnimFieldPosX, taken.MatAnimFieldPosZ) = (-Number(x), -Number(z));
                taken.SetAreaMeshPropertyBlock(Paint("#D8D2BE"), Wash);
                break;
            default: throw new FormatException($"Nothing in a campaign is called '{line}'.");
        }
    }

    T Find<T>(string name) where T : Component => Transform.Find(name)?.Get<T>() ?? throw new FormatException($"There is no '{name}' here.");
    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
    static Color Paint(string text) => Color.TryParse(text, out var color) ? color : throw new FormatException($"'{text}' is no colour.");
}
