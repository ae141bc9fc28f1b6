/*
 * Sample interview in English between two speakers, with a summary that shows four more kinds of
 * section: topics, quotes, a mind map and a list of speakers. As in the other conversations, the
 * summary is a function that gets `said` and `who` and ties its statements to the lines above it.
 * It has no translations and no handouts, which are both optional.
 */
import { section } from '../../summary/section.ts';
import type { Conversation } from '../conversation.ts';

/**
 * The keys `sam` and `agnes` connect the lines with the names and with `who`. When you edit a
 * line, look for its words in `sections` first: `said` throws if they are gone. The search text
 * has to match the transcript, including capital letters and punctuation as they are written
 * there. `Forty-two`, for example, is found in the answer about the planes, while the question
 * before it says `forty things`.
 */
export const interview: Conversation = {
  title: 'Agnes, who lends forty tools',
  language: 'en',
  daysAgo: 3,
  hour: 16,
  speakers: { sam: 'Sam', agnes: 'Agnes' },
  lines: [
    [
      'sam',
      'Thank you for having me, Agnes. You lend more tools than anybody else in the street. How did that begin?',
    ],
    [
      'agnes',
      'With a ladder. My neighbour fell off a chair changing a bulb, and I thought, this is silly, I have three ladders in the shed.',
    ],
    ['sam', 'And now there are forty things on your list.'],
    [
      'agnes',
      'Forty-two. My husband was a joiner. When he died I could not sell his planes, but I cannot use them either. So they go out and come back with stories.',
    ],
    ['sam', 'What makes you say yes to somebody?'],
    [
      'agnes',
      'A sentence. If they write what they want to build, I say yes. If they only write “is this available”, I wait a day.',
    ],
    ['sam', 'Would it help if we asked borrowers for that sentence?'],
    ['agnes', 'Oh, very much. But do not make it a form. A form gets form answers.'],
    ['sam', 'What annoys you about the app?'],
    [
      'agnes',
      'The photographs. I have to take a new one each time something comes back, to prove that it is whole. I trust people. If a blade is broken they tell me.',
    ],
    ['sam', 'Has anybody ever not told you?'],
    [
      'agnes',
      'Once, in six years. A chisel. And he brought me a cake a month later, because it would not let him sleep.',
    ],
    ['sam', 'If you could change one thing tomorrow, what would it be?'],
    [
      'agnes',
      'I would like to see what became of it. They borrow the plane, and I never see the table. A picture of the table, that is all the payment I want.',
    ],
    ['sam', 'That is a lovely idea. May I quote you on it?'],
    ['agnes', 'If you spell joiner properly.'],
  ],
  summary:
    'Agnes lends her late husband’s tools to people who say what they want to build. She would drop the return photographs and rather see the finished piece.',
  // Several sections may cite the same line: `A sentence` supports both a topic and a branch of
  // the map. A quote takes a single source instead of a list, hence the `[0]` after `said`, and
  // its `content` repeats the spoken words exactly, while topics and key points are free
  // summaries. In the map, the root and the branches `Before` and `Afterwards` just group their
  // children, and the leaves carry the sources. In quotes, the displayed name and the reference
  // from `who` have to belong to the same speaker.
  sections: ({ said, who }) => [
    section('What we talked about', 'topicsTemplate', {
      topics: [
        {
          title: 'How she decides',
          summary:
            'One sentence about the project is enough for a yes. Without it she waits a day.',
          sources: said('A sentence'),
        },
        {
          title: 'Return photographs',
          summary: 'She finds them a nuisance: in six years one person kept quiet about damage.',
          sources: said('The photographs'),
        },
        {
          title: 'What she would like in return',
          summary: 'A picture of what was made with the tool.',
          sources: said('A picture of the table'),
        },
      ],
    }),
    section('In her words', 'quotesTemplate', {
      quotes: [
        {
          content: 'So they go out and come back with stories.',
          speaker: 'Agnes',
          speakerRef: who('agnes'),
          context: 'On lending her husband’s planes',
          source: said('come back with stories')[0],
        },
        {
          content: 'A form gets form answers.',
          speaker: 'Agnes',
          speakerRef: who('agnes'),
          context: 'On asking borrowers about their project',
          source: said('A form gets form answers')[0],
        },
      ],
    }),
    section('Map', 'mindmapTemplate', {
      root: {
        title: 'Lending with trust',
        children: [
          {
            title: 'Before',
            children: [
              { title: 'A sentence about the project', sources: said('A sentence') },
              { title: 'No form', sources: said('do not make it a form') },
            ],
          },
          {
            title: 'Afterwards',
            children: [
              { title: 'No proof by photograph', sources: said('to prove that it is whole') },
              { title: 'A picture of the finished piece', sources: said('A picture of the table') },
            ],
          },
        ],
      },
    }),
    section('Who said what', 'speakersTemplate', {
      speakers: [
        {
          speaker: who('agnes'),
          summary:
            'Lends forty-two tools, most of them her husband’s, and trusts people until they give her a reason not to.',
          keyPoints: ['Says yes to a project, not to a profile', 'Wants to see the result'],
          sources: said('Forty-two'),
        },
        {
          speaker: who('sam'),
          summary: 'Asked what would help lenders say yes sooner.',
          keyPoints: ['Asking for one sentence could replace the questionnaire'],
          sources: said('Would it help'),
        },
      ],
    }),
  ],
};
