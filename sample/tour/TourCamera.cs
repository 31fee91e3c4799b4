namespace Trelm.Sample.Tour;

/// <summary>Takes pictures of the screen, and reports those that show nothing.</summary>
sealed class TourCamera(string? folder, TourFaults faults)
{
    public int Count { get; private set; }

    /// <summary>Call it at the end of a frame.</summary>
    public void Shoot(string name)
    {
        var picture = new Texture2D(Screen.Width, Screen.Height);
        picture.ReadPixels(0, 0, picture.Width, picture.Height);
        Count++;
        if (!picture.GetPixels().AsSpan().ContainsAnyExcept(picture.GetPixel(0, 0))) faults.Add($"the picture '{name}' is blank");
        if (folder is not null)
        {
            Directory.CreateDirectory(folder);
            File.WriteAllBytes($"{folder}/{name}.png", picture.EncodePng());
        }
        EngineObject.DestroyNow(picture);
    }
}
