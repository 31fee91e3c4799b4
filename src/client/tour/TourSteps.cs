using System.Globalization;

namespace Trelm.Tour;

/// <summary>The steps that a scene can ask of the tour, each a line of words.</summary>
sealed class TourSteps(TourCamera camera, TourFaults faults)
{
    /// <exception cref="FormatException">The line is no step.</exception>
    public IEnumerator<Wait> Run(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        switch (words)
        {
            case ["wait", var seconds]:
                yield return Wait.Seconds(Number(seconds));
                break;
            case ["shot", var name]:
                yield return Wait.EndOfFrame;
                camera.Shoot(name);
                break;
            case ["expect", ..]:
                faults.Expect(line["expect".Length..].Trim());
                break;
            default:
                throw new FormatException($"The tour has no step '{line}'.");
        }
    }

    static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);
}
