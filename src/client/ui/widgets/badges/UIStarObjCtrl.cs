namespace Trelm.UI;

/// <summary>
/// Shows the star rating of a unit. Ratings 1 to 5 are one to five silver stars, and ratings 6 to 10 are one to five golden stars. A partly
/// filled star after them shows the progress towards the next rating.
/// </summary>
[Exposed]
public sealed class UIStarObjCtrl : Component
{
    /// <summary>Number of images that the component needs: five for full stars, and one for a partly filled star.</summary>
    const int SlotCount = 6;

    /// <summary>The highest rating that is shown with silver stars.</summary>
    const int SilverStarCount = 5;

    /// <summary>Distance between the centres of two neighbouring stars, in UI units.</summary>
    const float StarDistance = 106f;

    /// <summary>Position of the first star in a row that is aligned left.</summary>
    const float LeftX = 50f;

    /// <summary>The images of the stars, from left to right.</summary>
    [NotExposed] public UIImage[] stars = [];

    /// <summary>Number of visible stars, including the partly filled one.</summary>
    public int starNum;

    /// <summary>
    /// Shows a rating: 1 to 5 are as many silver stars, and 6 to 10 are one to five golden stars. This needs six images, because a partly
    /// filled star can follow the five full ones. With another number of images, all stars are hidden.
    /// </summary>
    /// <param name="starCount">The rating, from 0 to 10.</param>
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
        // The pictures are numbered: full stars are 01 (golden) and 02 (silver), and 03 to 06 are the partly filled ones.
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

    /// <summary>
    /// Centres the visible stars on the position of this object. Each star after the first one moves the row half a distance to the left.
    /// </summary>
    public void RepositionCenter() => PlaceInRow(StarDistance / 2f * (1 - starNum));

    /// <summary>Aligns the stars to the left.</summary>
    public void RepositionLeft() => PlaceInRow(LeftX);

    /// <summary>Shows a star with a picture, or hides it.</summary>
    /// <param name="number">Number at the end of the picture's name, or empty to hide the star.</param>
    static void SetPicture(UIImage star, string number)
    {
        if (!star.IsAlive()) return;
        star.Enabled = number.Length > 0;
        if (star.Enabled) star.spriteName = "UI_Common_Icon_Star_" + number;
    }

    /// <summary>Places the stars side by side, beginning at an x position.</summary>
    void PlaceInRow(float firstX)
    {
        for (var i = 0; i < stars.Length; i++) stars[i].Transform.LocalPosition = new(firstX + i * StarDistance, 0f, 0f);
    }
}
