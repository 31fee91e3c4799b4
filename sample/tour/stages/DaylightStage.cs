using Trelm.Battle;
using Trelm.Tools;
using Trelm.UI;

namespace Trelm.Sample.Tour;

/// <summary>
/// Passes the switches of the scene on to the tools that tune daylight and weather, and updates the shadows when the sun changes.
/// </summary>
sealed class DaylightStage : Component
{
    /// <summary>Folders into which the tools write their files.</summary>
    const string DayFolder = "Assets/Trelm/Scripts/Velmora/Lua/LuaTable", WeatherFolder = "Assets/Trelm/Test/LightConfig";

    /// <summary>The tool that tunes the light of each hour.</summary>
    public DayNightConfig? day;

    /// <summary>Two tools of the same kind. One tunes the light in fair weather, and the other one in rain.</summary>
    public WeatherConfig? fair, showers;
    public Light? sun;

    /// <summary>Shows the values of the tools for the day and for rainy weather, and lets the player change them.</summary>
    public Inspector? inspector;

    /// <summary>Labels for the hour and for the folder with the saved files.</summary>
    public UILabel? hour, saved;

    /// <summary>Switches for the passing of time, for rain, and for the <see cref="inspector"/> with the values of the tools.</summary>
    public ToggleButton? runs, rains, tunes;

    /// <summary>Selects the hour: 0 is midnight, and 1 the next midnight.</summary>
    public ValueSlider? slider;

    /// <summary>Saves the tuned values, and shows the folder with the files.</summary>
    public void Save()
    {
        day!.SaveData();
        (rains!.value ? showers : fair)!.SaveData();
        saved!.text = $"Written to {Path.GetFullPath(ProjectFolder.Path)}";
    }

    /// <summary>Makes the folders for the saved files, and lets the camera show shadows.</summary>
    protected override void OnCreated()
    {
        ProjectFolder.Path = $"{App.PersistentDataPath}/Tuned";
        foreach (var folder in (string[])[DayFolder, WeatherFolder]) Directory.CreateDirectory(ProjectFolder.Find(folder));
        FastShadowManager.Existing?.SetRenderCamera(Camera.Main);
    }

    /// <summary>Passes the switches on to the tools, and shows the chosen hour as a time of day.</summary>
    protected override void OnFrame()
    {
        // With the switch "runs", the time of day passes by itself.
        day!.AutoSlider(runs!.value);
        // The switch "rains" chooses which of the two tools shows its weather.
        fair!.IsClickOn(!rains!.value);
        showers!.IsClickOn(rains.value);
        // With the switch "tunes", the values of the tools are visible.
        inspector!.Enabled = tunes!.value;
        var minutes = (int)(slider!.value * 24f * 60f);
        hour!.text = $"{minutes / 60:00}:{minutes % 60:00}";
    }

    /// <summary>
    /// Draws the shadows for the current direction and strength of the sun, which the tools may have changed in this frame.
    /// </summary>
    protected override void OnLateFrame()
    {
        if (FastShadowManager.Existing is not { } shadows || sun!.Get<FastShadowMode>() is not { } mode) return;
        shadows.shadowStrength = sun!.ShadowStrength;
        shadows.SetShadowMode(mode);
        shadows.UpdateShadow();
    }
}
