namespace Trelm.UI;

/// <summary>
/// Shows the star rating of a unit: ratings 1 to 5 as silver stars, 6 to 10 as one to five golden stars. A partly filled star after them
/// shows the progress towards the next rating.
/// </summary>
[Exposed]
public sealed class UIStarObjCtrl : Component
{
    const int SlotCount = 6, SilverStarCount = 5;

    /// <summary>Distance between two neighbouring stars, and the position of the first star in a row that is aligned left.</summary>
    const float StarDistance = 106f, LeftX = 50f;

    [NotExposed] public UIImage[] stars = [];

    /// <summary>Number of visible stars, including the partly filled one.</summary>
    public int starNum;

    /// <param name="smallStarCount">Steps done towards the next star: 0, 1 or 2. With 0 there is no partly filled star.</param>
    public void SetStars(int starCount, int smallStarCount)
    {
        starNum = 0;
        if (stars.Length != SlotCount)
        {
            foreach (var star in stars) SetPicture(star, "");
            return;
        }
        starCount = Math.Clamp(starCount, 0, SilverStarCount * 2);
        var isGolden = starCount > SilverStarCount;
        var fullStarCount = isGolden ? starCount - SilverStarCount : starCount;
        var fullStar = isGolden ? "01" : "02";
        var partlyFilledStar = smallStarCount switch
        {
            <= 0 => "",
            2 => isGolden ? "06" : "04",
            _ => isGolden ? "05" : "03",
        };
        for (var i = 0; i < SlotCount; i++)
        {
            if (i < fullStarCount) SetPicture(stars[i], fullStar);
            else if (i == fullStarCount) SetPicture(stars[i], partlyFilledStar);
            else SetPicture(stars[i], "");
        }
        starNum = smallStarCount > 0 ? fullStarCount + 1 : fullStarCount;
    }

    public void RepositionCenter() => PlaceInRow(starNum == 0 ? StarDistance / 2f : StarDistance / 2f * (1 - starNum));
    public void RepositionLeft() => PlaceInRow(LeftX);

    /// <param name="number">Number at the end of the picture's name, or empty to hide the star.</param>
    static void SetPicture(UIImage star, string number)
    {
        if (!star.IsAlive()) return;
        star.Enabled = number.Length > 0;
        if (star.Enabled) star.spriteName = "UI_Common_Icon_Star_" + number;
    }

    void PlaceInRow(float firstX)
    {
        for (var i = 0; i < stars.Length; i++) stars[i].Transform.LocalPosition = new(firstX + i * StarDistance, 0f, 0f);
    }
}
