-- What the lobby reports; each update of the game brings its own.
return {
    Title = { ENG = 'New orders', CHS = '新的命令', FR = 'Nouveaux ordres', GE = 'Neue Befehle' },
    Text = {
        ENG = 'The bridges over the river are ours. Collect supplies, greet your allies and stand by for the advance.',
        CHS = '河上的桥梁已被我军控制。领取物资，联络盟友，准备前进。',
        FR = 'Les ponts sur le fleuve sont à nous. Récupérez des provisions, saluez vos alliés et préparez-vous à avancer.',
        GE = 'Die Brücken über den Fluss gehören uns. Holt Vorräte, grüßt eure Verbündeten und haltet euch bereit.',
    },
}
