-- The news in the lobby, as rich texts. Each update of the game brings new ones.
return {
    Title = { ENG = 'Field report', CHS = '前线战报', FR = 'Rapport du front', GE = 'Lagebericht' },
    Text = {
        ENG = 'The <style|color=F2CF7AFF>northern ridge</style> is quiet. Scouts have seen columns on the river road: keep your <image|name=common.IconSupplies|size=34+34> depots full.',
        CHS = '<style|color=F2CF7AFF>北部山脊</style>平静。侦察兵发现河边公路上有车队，请备足<image|name=common.IconSupplies|size=34+34> 物资。',
        FR = 'La <style|color=F2CF7AFF>crête nord</style> est calme. Des colonnes ont été vues sur la route du fleuve : gardez vos <image|name=common.IconSupplies|size=34+34> dépôts pleins.',
        GE = 'Am <style|color=F2CF7AFF>Nordkamm</style> ist es ruhig. Auf der Uferstraße wurden Kolonnen gesehen: haltet eure <image|name=common.IconSupplies|size=34+34> Depots voll.',
    },
}
