namespace Trelm.UI;

/// <summary>
/// Shows the star rating of a unit: ratings 1 to 5 as silver stars, 6 to 10 as one to five golden stars. A partly filled star after them
/// shows the progress towards the next rating.
/// </summary>
[Exposed]
public sealed class UIStarObjCtrl : Component
{
    const int Slots = 6, SilverStars = 5;
    const float Pitch = 106f, LeftX = 50f;

    [NotExposed] public UIImage[] stars = [];

    /// <summary>Number of visible stars, including the partly filled one.</summary>
    public int starNum;

    /// <param name="smallStarCount">Steps done towards the next star: 0, 1 or 2. With 0 there is no partly filled star.</param>
    public void SetStars(int starCount, int smallStarCount)
    {
        starNum = 0;
        if (stars.Length != Slots)
        {
            foreach (var star in stars) Show(star, "");
            return;
        }
        starCount = Math.Clamp(starCount, 0, SilverStars * 2);
        var isGolden = starCount > SilverStars;
        var full = isGolden ? starCount - SilverStars : starCount;
        var (whole, started, half) = isGolden ? ("01", "05", "06") : ("02", "03", "04");
        for (var i = 0; i < Slots; i++)
            Show(stars[i], i < full ? whole : i > full || smallStarCount <= 0 ? "" : smallStarCount == 2 ? half : started);
        starNum = smallStarCount > 0 ? full + 1 : full;
    }

    public void RepositionCenter() => Place(starNum == 0 ? Pitch / 2f : Pitch / 2f * (1 - starNum));
    public void RepositionLeft() => Place(LeftX);

    static void Show(UIImage star, string kind)
    {
        if (!star.IsAlive()) return;
        star.Enabled = kind.Length > 0;
        if (star.Enabled) star.spriteName = "UI_Common_Icon_Star_" + kind;
    }

    void Place(float firstX)
    {
        for (var i = 0; i < stars.Length; i++) stars[i].Transform.LocalPosition = new(firstX + i * Pitch, 0f, 0f);
    }
}
