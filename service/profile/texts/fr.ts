import type { ProfileTexts } from './texts.ts';

export const fr: ProfileTexts = {
  tendency: {
    title: 'De quel côté penchez-vous ?',
    description: 'Cinq questions, sans bonne ni mauvaise réponse.',
  },
  questions: [
    {
      prompt: 'Après une semaine chargée, qu’est-ce qui vous redonne de l’énergie ?',
      poles: ['Voir du monde', 'Être seul, au calme'],
    },
    {
      prompt: 'Que remarquez-vous d’abord dans une nouveauté ?',
      poles: ['Où elle peut mener', 'Les faits et les détails'],
    },
    {
      prompt: 'Qu’est-ce qui pèse le plus quand vous décidez ?',
      poles: ['Les raisons', 'Ce qui compte pour les gens'],
    },
    {
      prompt: 'Comment avancez-vous vers un objectif ?',
      poles: ['Par étapes, avec des dates', 'Avec un cap général'],
    },
    {
      prompt: 'Vous avez une idée. Et ensuite ?',
      poles: ['Un petit essai', 'Y réfléchir à fond'],
    },
  ],
  goals: {
    title: 'Vers quoi avancez-vous ?',
    description: 'Choisissez-en autant que vous voulez.',
  },
  goalOptions: {
    learning: 'Apprendre du nouveau',
    creation: 'Créer quelque chose',
    exploration: 'Explorer le monde',
    work: 'Avancer au travail',
    habit: 'Prendre une habitude',
    finance: 'Mettre de l’ordre dans l’argent',
    health: 'Être en meilleure santé',
    emotion: 'Être plus serein',
    relationship: 'Être plus proche des autres',
  },
  startingPoint: (goals) => `Je veux ${goals}.`,
  persona: {
    title: (animal, bent) => `Le ${animal} ${bent}`,
    animals: {
      leopard: 'léopard',
      cat: 'chat',
      fox: 'renard',
      fawn: 'faon',
      lion: 'lion',
      pony: 'poney',
      polarBear: 'grand ours blanc',
      samoyed: 'samoyède',
    },
    bents: { NA: 'explorateur', NM: 'rêveur', SA: 'agile', SM: 'attentif' },
    clauses: {
      E: 'Les autres vous donnent de l’énergie',
      I: 'Les heures calmes vous donnent de l’énergie',
      T: ', les bonnes raisons vous convainquent',
      F: ', ce qui compte pour les autres vous touche',
      J: ', et un plan clair vous porte.',
      P: ', et vous laissez de la place aux surprises.',
    },
    tags: {
      N: 'vue d’ensemble',
      S: 'sens du détail',
      T: 'esprit clair',
      F: 'cœur chaleureux',
      J: 'organisation',
      P: 'improvisation',
      A: 'passage à l’acte',
      M: 'réflexion',
    },
  },
  facts: {
    work: 'Travail',
    interests: 'Centres d’intérêt',
    said: 'Dans vos mots',
    occupation: 'Métier',
    industry: 'Secteur',
  },
  insights: {
    topic: 'Revient souvent',
    rhythm: 'Votre rythme',
    recurring: (word, conversations) =>
      `« ${word} » est revenu dans ${conversations} conversations`,
    moreRecorded: 'Vous avez enregistré plus que la semaine d’avant',
    lessRecorded: 'Vous avez enregistré moins que la semaine d’avant',
  },
  sinceThen: (conversations) =>
    conversations === 1 ? 'Une conversation depuis' : `${conversations} conversations depuis`,
  keywords: {
    work_efficiency: 'calendrier échéance réunion planning rappel priorité concentration notes',
    business_wealth: 'budget prix client assurance facture épargne loyer contrat',
    learning_research: 'question cours étude recherche entretien expérience examen leçon',
    technology_frontier: 'application serveur logiciel robot batterie données capteur code',
    psychology_self: 'souci habitude patience confiance courage humeur stress repos',
    sports_health: 'courir nager marcher entraînement sommeil médecin yoga vélo',
    design_creation: 'croquis photographie atelier dessin bouton affiche couleur poterie',
    film_reading: 'livre histoire film roman chapitre cinéma poème bibliothèque',
    emotion_social: 'ami voisin fête message invitation cadeau excuse merci',
    family_companionship: 'mari femme enfants mère père grand-mère anniversaire dîner',
    travel_life: 'port bateau train week-end jardin cuisine montagne café',
    society_current_affairs: 'élection climat bénévole musée mairie journal loi ville',
  },
};
