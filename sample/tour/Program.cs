using Trelm;
using Trelm.MapGen;
using Trelm.Sample.Tour;

// Load the assembly of the map tools. Scenes name their components by type, and only loaded assemblies are searched for them.
_ = typeof(VoronoiDemo).Assembly;
var options = TourOptions.Parse(args);
if (options.Content is { } content) App.DataPath = content;
if (!options.Tour)
{
    Action? openChosenScene = options.Scene is { } chosen ? () => SampleScenes.Open(chosen) : null;
    return GameProgram.Run(options.Game, openChosenScene);
}

// Without a chosen scene, the tour starts this program again for each scene: several at once, or one after the other in a window.
if (options.Scene is not { } scene)
{
    var scenesAtOnce = options.Game.Contains("--offscreen") ? Environment.ProcessorCount : 1;
    return TourGroup.Run(args, scenesAtOnce);
}

// Run the tour as a new player: the saved data goes to an empty folder, which is deleted afterwards.
App.PersistentDataPath = Directory.CreateTempSubdirectory("trelm-tour-").FullName;
TourGuide? guide = null;
var exitCode = GameProgram.Run(options.Game, () => guide = new(scene, options.Shots));
Directory.Delete(App.PersistentDataPath, recursive: true);
return guide?.Finish() ?? exitCode;
