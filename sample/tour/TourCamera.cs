namespace Trelm.Sample.Tour;

/// <summary>Takes the screenshots of the tour, and reports a fault when a screenshot shows only one colour.</summary>
/// <param name="folder">Folder for the screenshots, or null to save none.</param>
sealed class TourCamera(string? folder, TourFaults faults)
{
    /// <summary>Number of screenshots so far.</summary>
    public int Count { get; private set; }

    /// <summary>Takes a screenshot. Call this at the end of a frame, when the picture is complete.</summary>
    public void Shoot(string name)
    {
        var picture = new Texture2D(Screen.Width, Screen.Height);
        picture.ReadPixels(0, 0, picture.Width, picture.Height);
        Count++;
        var isBlank = !picture.GetPixels().AsSpan().ContainsAnyExcept(picture.GetPixel(0, 0));
        if (isBlank) faults.Add($"the picture '{name}' is blank");
        if (folder is not null)
        {
            Directory.CreateDirectory(folder);
            File.WriteAllBytes($"{folder}/{name}.png", picture.EncodePng());
        }
        EngineObject.DestroyNow(picture);
    }
}
