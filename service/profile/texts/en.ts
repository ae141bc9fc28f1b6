/*
 * Holds the English wording for the profile's questions, goals, persona, facts, insights and
 * memories, as one object typed by `ProfileTexts`. Fixed wording is stored as strings under keys,
 * and wording that depends on a value is a function that returns the finished text. The `facts`
 * labels and `sinceThen` have the shape that the profile and recall handlers read through
 * `textsFor`. Keys are identifiers for code, so only the values are for translation.
 */
import type { ProfileTexts } from './texts.ts';

/**
 * The persona clauses are fragments whose punctuation fits one order: E or I, then T or F, then J
 * or P. I, T and J give "Quiet hours give you energy, good reasons convince you, and a clear plan
 * carries you along." In `keywords`, spaces separate the entries, so each one is a single word.
 */
export const en: ProfileTexts = {
  tendency: {
    title: 'Where do you lean?',
    description: 'Five questions, without a right or a wrong.',
  },
  questions: [
    {
      prompt: 'After a full week, what gives you new energy?',
      poles: ['Being with people', 'Quiet time alone'],
    },
    {
      prompt: 'What do you notice first in something new?',
      poles: ['Where it may lead', 'Facts and details'],
    },
    {
      prompt: 'What weighs more when you decide?',
      poles: ['Reasons', 'What matters to people'],
    },
    {
      prompt: 'How do you go towards a goal?',
      poles: ['With steps and dates', 'With a rough direction'],
    },
    {
      prompt: 'You have an idea. What comes next?',
      poles: ['Trying something small', 'Thinking it through'],
    },
  ],
  goals: { title: 'What are you working towards?', description: 'Choose as many as you like.' },
  goalOptions: {
    learning: 'Learn something new',
    creation: 'Create something',
    exploration: 'Explore the world',
    work: 'Get on with my work',
    habit: 'Build a habit',
    finance: 'Put money in order',
    health: 'Feel healthier',
    emotion: 'Be calmer',
    relationship: 'Be closer to people',
  },
  startingPoint: (goals) => `I want to ${goals}.`,
  persona: {
    // The animal is the first argument but comes last in the title: "polar bear" and "watchful"
    // give "The watchful polar bear". Names are therefore in lower case, except Samoyed, which
    // English capitalises.
    title: (animal, bent) => `The ${bent} ${animal}`,
    animals: {
      leopard: 'leopard',
      cat: 'cat',
      fox: 'fox',
      fawn: 'fawn',
      lion: 'lion',
      pony: 'pony',
      polarBear: 'polar bear',
      samoyed: 'Samoyed',
    },
    bents: { NA: 'exploring', NM: 'dreaming', SA: 'nimble', SM: 'watchful' },
    clauses: {
      E: 'People give you energy',
      I: 'Quiet hours give you energy',
      T: ', good reasons convince you',
      F: ', what matters to others moves you',
      J: ', and a clear plan carries you along.',
      P: ', and you leave room for surprises.',
    },
    tags: {
      N: 'big picture',
      S: 'eye for detail',
      T: 'clear head',
      F: 'warm heart',
      J: 'planner',
      P: 'improviser',
      A: 'starter',
      M: 'thinker',
    },
  },
  facts: {
    work: 'Work',
    interests: 'Interests',
    said: 'In your own words',
    occupation: 'Occupation',
    industry: 'Industry',
  },
  insights: {
    topic: 'Keeps coming back',
    rhythm: 'Your rhythm',
    // The wording has only a plural form, so it suits counts from 2 upwards.
    recurring: (word, conversations) => `“${word}” came up in ${conversations} conversations`,
    moreRecorded: 'You recorded more than the week before',
    lessRecorded: 'You recorded less than the week before',
  },
  // Only exactly 1 needs the singular. Zero takes the plural branch and gives "0 conversations
  // since then".
  sinceThen: (conversations) =>
    conversations === 1
      ? 'One conversation since then'
      : `${conversations} conversations since then`,
  keywords: {
    work_efficiency: 'calendar deadline meeting schedule reminder priority focus notes',
    business_wealth: 'budget price customer insurance invoice savings rent contract',
    learning_research: 'question class course study research interview experiment exam',
    technology_frontier: 'app server software robot battery data sensor code',
    psychology_self: 'worry habit patience trust courage mood stress rest',
    sports_health: 'run swim walk training sleep doctor yoga cycling',
    design_creation: 'sketch photograph workshop picture button poster colour pottery',
    film_reading: 'book story film novel chapter cinema poem library',
    emotion_social: 'friend neighbour party message invitation gift apology thanks',
    family_companionship: 'husband wife children mother father grandmother birthday dinner',
    travel_life: 'harbour boat train weekend garden kitchen mountain coffee',
    society_current_affairs: 'election climate volunteer museum council newspaper law city',
  },
};
