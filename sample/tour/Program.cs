using Trelm;
using Trelm.MapGen;
using Trelm.Sample.Tour;

// scenes find components by their names, and only in what is loaded
_ = typeof(VoronoiDemo).Assembly;
var options = TourOptions.Parse(args);
if (options.Content is { } content) App.DataPath = content;
if (!options.Tour) return GameProgram.Run(options.Game, options.Scene is { } chosen ? () => SampleScenes.Open(chosen) : null);
if (options.Scene is not { } scene) return TourGroup.Run(args, options.Game.Contains("--offscreen") ? Environment.ProcessorCount : 1);

// the tour is always a new player's
App.PersistentDataPath = Directory.CreateTempSubdirectory("trelm-tour-").FullName;
TourGuide? guide = null;
var code = GameProgram.Run(options.Game, () => guide = new(scene, options.Shots));
Directory.Delete(App.PersistentDataPath, recursive: true);
return guide?.Finish() ?? code;
