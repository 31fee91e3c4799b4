-- What the lobby reports; each update of the game brings its own.
return {
    Title = { ENG = 'Field report', CHS = '前线战报', FR = 'Rapport du front', GE = 'Lagebericht' },
    Text = {
        ENG = 'The northern ridge is quiet. Scouts have seen columns on the river road: keep your depots full.',
        CHS = '北部山脊平静。侦察兵发现河边公路上有车队，请备足物资。',
        FR = 'La crête nord est calme. Des colonnes ont été vues sur la route du fleuve : gardez vos dépôts pleins.',
        GE = 'Am Nordkamm ist es ruhig. Auf der Uferstraße wurden Kolonnen gesehen: haltet eure Depots voll.',
    },
}
