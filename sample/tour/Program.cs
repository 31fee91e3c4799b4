using Trelm;
using Trelm.Sample.Tour;

var options = TourOptions.Parse(args);
if (options.Content is { } content) App.DataPath = content;
if (options is { Tour: true, Scene: null }) return TourGroup.Run(args, options.Game.Contains("--offscreen") ? Environment.ProcessorCount : 1);

TourGuide? guide = null;
// the tour is always a new player's
var player = options.Tour ? Directory.CreateTempSubdirectory("trelm-tour-").FullName : null;
if (player is not null) App.PersistentDataPath = player;
var code = GameProgram.Run(options.Game, () =>
{
    if (options.Tour) guide = new(options.Scene!, options.Shots);
    else SampleScenes.Open(options.Scene!);
});
if (player is not null) Directory.Delete(player, recursive: true);
return code == 0 && guide is not null ? guide.Finish() : code;
