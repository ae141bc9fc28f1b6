/**
 * Subjects for the conversations of Maud, the sample user with a whole year of data. For each line, one of several
 * alternatives is chosen.
 */
export const yearTalks: { title: string; lines: string[][] }[] = [
  {
    title: 'Kiln schedule',
    lines: [
      ['When does the kiln have to be full?', 'Who fires the kiln this week?'],
      [
        'Maud: I think we should fire on Thursday, before the fair.',
        'Maud: I would rather fire twice a month than half a kiln every week.',
        'Maud: I believe a calendar on the door would end these questions.',
      ],
      ['The glazes need two days to dry.', 'There are forty cups waiting on the shelf.'],
      ['Maud: I will send everybody a reminder.', 'Maud: Let me write it into the calendar.'],
      ['Then we agree on Thursday.', 'Good, it is decided.'],
    ],
  },
  {
    title: 'Sunday dinner',
    lines: [
      ['Your father is in the garden until it gets dark.', 'Grandmother asked about you.'],
      [
        'Maud: I hope to come for her birthday.',
        'Maud: I feel I call too rarely.',
        'Maud: I would love to cook with you again.',
      ],
      ['Bring the children’s drawings.', 'Bring nothing but an appetite.'],
      ['Maud: I have her old recipe book at home.', 'Maud: My brother is coming too.'],
      ['I am glad when the table is full.', 'We miss you.'],
    ],
  },
  {
    title: 'Running by the canal',
    lines: [
      ['How far do you run today?', 'Is your knee better?'],
      [
        'Maud: I am slower than in spring, and I enjoy it more.',
        'Maud: I think sleep helps my running more than training does.',
        'Maud: I believe ten kilometres are enough for a Tuesday.',
      ],
      ['The doctor said every second day.', 'Try the bridge, there are fewer people.'],
      ['Maud: I will run the half marathon in autumn.', 'Maud: Maybe we could swim on Sundays?'],
    ],
  },
  {
    title: 'Budget of the studio',
    lines: [
      ['The rent goes up in January.', 'The electricity invoice came.'],
      [
        'Maud: I think we need a second class rather than higher prices.',
        'Maud: I wonder whether a subscription would frighten customers.',
        'Maud: I would rather save for the new kiln first.',
      ],
      ['What does the insurance say?', 'How much is in the savings?'],
      ['Maud: I will call the landlord by Friday.', 'Maud: Let me put the figures in order.'],
      ['Then we wait with the contract.', 'Agreed, no new contract this year.'],
    ],
  },
  {
    title: 'Book club',
    lines: [
      ['Who has read to the last chapter?', 'Did you like the story?'],
      [
        'Maud: I think the novel begins where the film ends.',
        'Maud: I feel for the lighthouse keeper, not for his daughter.',
        'Maud: I wonder why nobody in this book ever eats.',
      ],
      ['The library has three copies.', 'The poem at the end says it all.'],
      [
        'Maud: I have a shelf of books that I never finished.',
        'Maud: Next time I choose the book.',
      ],
      ['Let us take something short instead.', 'Then we read it by the fifth.'],
    ],
  },
  {
    title: 'Learning Portuguese',
    lines: [
      ['What did we learn in the last class?', 'Have you done the exercises?'],
      [
        'Maud: I think I understand more than I dare to say.',
        'Maud: I hope to order coffee without pointing at it.',
        'Maud: I believe ten minutes a day do more than a long lesson.',
      ],
      ['Read the question aloud first.', 'The exam is in June.'],
      ['Maud: I am better at songs than at grammar.', 'Maud: I will study on the train.'],
    ],
  },
  {
    title: 'Neighbours’ summer party',
    lines: [
      ['Who writes the invitations?', 'Do we need a gift for the caretaker?'],
      [
        'Maud: I think every neighbour should bring one dish.',
        'Maud: I would love to have music until ten.',
        'Maud: I feel that the new family is still shy.',
      ],
      ['My friend lends us the long tables.', 'Thanks for doing this again.'],
      ['Maud: I will bring the cups, I have enough of them.', 'Maud: Let me ask the choir.'],
    ],
  },
  {
    title: 'A weekend in the mountains',
    lines: [
      ['Which train do we take?', 'Is there snow up there?'],
      [
        'Maud: I would rather take the slow train and see something.',
        'Maud: I hope the cabin has a kitchen.',
        'Maud: I think two days without a telephone would do me good.',
      ],
      ['The path along the lake is closed.', 'You need boots, not good intentions.'],
      ['Maud: I have a map from last year.', 'Maud: I will book the cabin.'],
      ['Then we leave on Friday.', 'Good, instead of the city.'],
    ],
  },
  {
    title: 'Sensors for the kiln',
    lines: [
      ['Does the sensor send data at night?', 'Which app shows the temperature?'],
      [
        'Maud: I think the software should warn us, not the neighbours.',
        'Maud: I wonder whether a battery lives long beside a kiln.',
        'Maud: I believe we can build it for forty euros.',
      ],
      ['The server keeps a week of data.', 'I can write the code on Sunday.'],
      ['Maud: I am no engineer, but I can solder.', 'Maud: Let me test it with the small kiln.'],
    ],
  },
  {
    title: 'Volunteers at the museum',
    lines: [
      ['The museum needs a volunteer for Saturdays.', 'The council decides next week.'],
      [
        'Maud: I think the city should open the old pottery to everybody.',
        'Maud: I feel proud when a school class leaves with clay on its hands.',
        'Maud: I hope the newspaper writes about it.',
      ],
      ['How many people can the hall hold?', 'What does the law say about children?'],
      ['Maud: I will speak to the council.', 'Maud: I have time on Saturdays.'],
    ],
  },
  {
    title: 'Glaze experiments',
    lines: [
      ['What colour did the third test get?', 'Did you photograph the samples?'],
      [
        'Maud: I think the green comes from the wood ash, not from the copper.',
        'Maud: I wonder what happens with half the iron.',
        'Maud: I would love a white that is not cold.',
      ],
      ['Write the recipe beside the sketch.', 'The workshop smells of smoke again.'],
      [
        'Maud: I have forty small bowls to try it on.',
        'Maud: I will fire the next series on Monday.',
      ],
    ],
  },
  {
    title: 'How are you, really?',
    lines: [
      ['You sounded tired. Is it stress?', 'How is your mood these days?'],
      [
        'Maud: I feel calmer since I stopped reading messages in bed.',
        'Maud: I think patience is a habit, not a gift.',
        'Maud: I hope to say no more often, and with less worry.',
      ],
      ['What gives you courage?', 'Rest is not a reward, you know.'],
      ['Maud: I am glad that you ask.', 'Maud: I have a walk in the park every morning now.'],
    ],
  },
];

/**
 * The 25 first names and 20 last names allow 500 pairs, exactly as many as the roles in `circle`
 * add up to, so `nameOf` gives everybody a different name. With one first name fewer there would
 * be 480 pairs, and person 480 would be called Amara Abbott like person 0. Both would then get the
 * same quotations as evidence, because `linesByPerson` looks people up by name alone. The text is
 * split at single spaces, so a name cannot contain a space, and a double space would add an empty
 * name.
 */
export const firstNames =
  'Amara Bruno Celia Dmitri Elif Farid Greta Hugo Ines Jonas Kaito Leila Mateo Nora Omar Petra Quentin Rosa Samir Tilda Umberto Vera Wen Yara Zoltan'.split(
    ' ',
  );

/**
 * `nameOf` starts at the position of the first name and moves on by one after each round of 25.
 * Index 0 is Amara Abbott, index 25 is Amara Baptista, and index 499 is Zoltan Dubois, from (24 +
 * 19) % 20 = 3. The order matters as well as the number: names are stored in the titles of
 * conversations and computed again when the people are added. If the list changes while a year is
 * incomplete, people whose computed name has changed no longer match the conversations stored
 * under their old one.
 */
export const lastNames =
  'Abbott Baptista Castillo Dubois Eriksen Fischer Ghosh Haddad Ito Jansen Kowalski Lindqvist Moretti Nakamura Okafor Petrov Quiroga Rossi Silva Tanaka'.split(
    ' ',
  );

/**
 * `addGoals` goes through these in turn and takes no random number for it: goal 23 gets entry 3,
 * "Save for a new wheel". With 130 goals, each title is used 13 times. A month is appended, as in
 * "Run ten kilometres in March", so an entry needs to read well before " in" and should have no
 * full stop. As there are 12 months for 13 uses, at least two goals per title end up with
 * identical text; the title therefore cannot serve as a key. More entries make repeats rarer but
 * do not add goals.
 */
export const goalTitles = [
  'Fire the big kiln',
  'Run ten kilometres',
  'Read a novel in Portuguese',
  'Save for a new wheel',
  'Visit Grandmother',
  'Photograph the collection',
  'Write down a glaze recipe',
  'Walk before breakfast',
  'Answer old letters',
  'Teach a class at the museum',
];

/**
 * Chosen at random, unlike the goal titles: a draw of 0.37 gives entry 3, "Return the library
 * books". The 200 to-dos use each title about 20 times, though not evenly, and the same text can
 * be open and completed at once. The text is used as it stands, with nothing appended. A choice
 * costs one draw however long the list is, so adding entries changes the titles of to-dos but not
 * their dates, nor anything generated after them. The list must keep at least one entry, as `pick`
 * would return undefined for an empty one.
 */
export const todoTitles = [
  'Order wood ash',
  'Call the landlord',
  'Wrap the cups for the fair',
  'Return the library books',
  'Book the mountain cabin',
  'Send the invoice to the museum',
  'Water the tomatoes',
  'Buy a birthday present',
  'Clean the small kiln',
  'Answer the choir',
];
