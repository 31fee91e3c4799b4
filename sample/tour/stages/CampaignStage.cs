using System.Globalization;
using Trelm.Map;

namespace Trelm.Sample.Tour;

/// <summary>
/// Shows changes of a campaign map that scripts make in the real game. The scene contains them as a list of texts. An empty text ends a
/// group of changes, and the space bar shows the next group.
/// </summary>
sealed class CampaignStage : Component
{
    /// <summary>How fast the colour of a conqueror spreads over a region, in units per second.</summary>
    const float SpreadSpeed = 100f;

    /// <summary>
    /// Exponent of the function by which the colour of a region fades from its border to its middle. With a higher one, it fades sooner.
    /// </summary>
    const float EdgeThinness = 3f;

    /// <summary>Index of the next text in <see cref="steps"/>.</summary>
    int nextStep;

    /// <summary>The region that was conquered last, over which the conqueror's colour spreads.</summary>
    CampaignAreaComp? conquered;

    Color conquerorColor;

    /// <summary>Distance from the point of entry within which the region already has the colour of its conqueror.</summary>
    float spreadRadius;

    /// <summary>The changes, one in each text: a command of <see cref="Do"/>, the name of a region or unit, and the arguments.</summary>
    public List<string> steps = [];

    protected override void OnStarted() => Play();

    /// <summary>Lets the space bar continue the steps, and spreads the colour of the conqueror a little further.</summary>
    protected override void OnFrame()
    {
        if (Input.WasPressed(Key.Space)) Play();
        if (conquered == null) return;
        // The shader shows the conqueror's colour within this radius, and the former colour outside.
        spreadRadius += SpreadSpeed * Clock.Delta;
        conquered.areaPB.SetFloat(MapShader.Scale, spreadRadius);
        conquered.areaPB.SetColor(MapShader.Color2, conquerorColor);
        conquered.areaMesh!.SetBlock(conquered.areaPB);
    }

    /// <summary>Makes the next group of changes in <see cref="steps"/>. An empty text separates two groups.</summary>
    void Play()
    {
        while (nextStep < steps.Count)
        {
            var text = steps[nextStep++];
            if (string.IsNullOrEmpty(text)) break;
            Do(text);
        }
    }

    /// <summary>Makes the change that a text in <see cref="steps"/> describes, such as "unit Guard #E2A93B".</summary>
    void Do(string line)
    {
        switch (line.Split(' '))
        {
            case ["region", var name, var color]:
                var region = Find<CampaignAreaComp>(name);
                region.SetAreaMeshPropertyBlock(ParseColor(color), EdgeThinness);
                for (var i = 0; i < region.m_AreaLineMesh.Count; i++) region.SetLinePropertyBlock(i, ParseColor("#F2E6BD"));
                break;
            case ["unit", var name, var color]:
                Find<CampaignUnitComp>(name).SetColor(ParseColor(color));
                break;
            case ["truck", var name]:
                Find<CampaignAreaComp>(name).PlaytruckAnim();
                break;
            // The colour spreads from the side on which the conqueror enters the region, given by x and z.
            case ["take", var name, var color, var x, var z]:
                conquered = Find<CampaignAreaComp>(name);
                conquerorColor = ParseColor(color);
                spreadRadius = 0f;
                // The fields contain the negated coordinates of this point, because the shader adds them to a position to get the distance.
                conquered.MatAnimFieldPosX = -Number(x);
                conquered.MatAnimFieldPosZ = -Number(z);
                // Farther away, the region still has the colour of land that belongs to nobody.
                conquered.SetAreaMeshPropertyBlock(ParseColor("#D8D2BE"), EdgeThinness);
                break;
            default: throw new FormatException($"'{line}' is not a step for a campaign. See {nameof(CampaignStage)}.{nameof(Do)}.");
        }
    }

    /// <summary>Finds a region or unit of the campaign by its name.</summary>
    T Find<T>(string name) where T : Component =>
        Transform.Find(name)?.Get<T>() ?? throw new FormatException($"The campaign has no {typeof(T).Name} with the name '{name}'.");

    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    static Color ParseColor(string text) =>
        Color.TryParse(text, out var color) ? color : throw new FormatException($"'{text}' is not a colour. Write #RRGGBB.");
}
