/*
 * Holds one scripted evening lesson on tides, with two handouts and the study material drawn from
 * it. The dialogue supplies the evidence: chapters, definitions, an example, practice questions
 * and a graph quote it through `said`, and `who` ties the teacher's graph node to her speaker key.
 * The handouts carry their whole content as inline strings, one as Markdown and one as SVG. Inside
 * the sections, entries also refer to one another by plain string ids, which nothing in this code
 * checks, so an id has to be renamed everywhere at once.
 */
import { KnowledgeGraphNodeType } from '#schema/agent/summary/v1/section_graph_pb.ts';
import {
  PracticeDifficulty,
  PracticeItemType,
} from '#schema/agent/summary/v1/section_learning_pb.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { section } from '../../summary/section.ts';
import type { Conversation } from '../conversation.ts';

/**
 * The handout texts are template literals, so their lines start at the left margin on purpose:
 * indentation would become part of the content, and four spaces would turn Markdown into a code
 * block. Each ends with a line break, because the closing backtick stands on its own line. The
 * table agrees with the lesson: every high tide is fifty minutes later than the day before, as in
 * 12:30, 13:20, 14:10 and 15:00. That is why Sam can say that Monday's tide came at noon and
 * today's at almost three, which matches Thursday. Change the times and his line no longer fits.
 */
export const tides: Conversation = {
  title: 'Evening class: how tides work',
  language: 'en',
  daysAgo: 6,
  hour: 19,
  speakers: { ruth: 'Ruth', sam: 'Sam', leo: 'Leo' },
  handouts: [
    {
      filename: 'Tide table for the week.md',
      mimeType: 'text/markdown',
      sourceType: SourceType.FILE,
      content: `# Tide table for the week

Two high tides a day, each about fifty minutes later than the day before.

| Day       | First high tide | Second high tide | Height |
| --------- | --------------- | ---------------- | ------ |
| Monday    | 00:05           | 12:30            | 3.1 m  |
| Tuesday   | 00:55           | 13:20            | 3.4 m  |
| Wednesday | 01:45           | 14:10            | 3.7 m  |
| Thursday  | 02:35           | 15:00            | 3.9 m  |
| Friday    | 03:25           | 15:50            | 3.8 m  |

Homework: find the day of the spring tide, and say where the moon stands.
`,
    },
    {
      filename: 'Spring and neap tides.svg',
      mimeType: 'image/svg+xml',
      sourceType: SourceType.IMAGE,
      content: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 320" width="320" height="320">
  <rect width="320" height="320" fill="#dcebf5"/>
  <circle cx="238" cy="74" r="34" fill="#f4e7b8"/>
  <path d="M0 200 Q80 130 160 200 T320 200 V320 H0Z" fill="#5b9bc4"/>
  <path d="M0 240 Q80 216 160 240 T320 240 V320 H0Z" fill="#2f6f9b"/>
</svg>
`,
    },
  ],
  lines: [
    [
      'ruth',
      'Good evening. Last week we moored the boats, today we ask why they lie in the mud at breakfast and float at lunch.',
    ],
    [
      'ruth',
      'The moon pulls on the sea. But it pulls more strongly on the side that faces it than on the middle of the earth, and least on the far side.',
    ],
    [
      'ruth',
      'That difference stretches the water into two bulges: one towards the moon, and one away from it.',
    ],
    ['leo', 'Why is there one on the far side? Nothing pulls there.'],
    [
      'ruth',
      'The earth itself is pulled away from under that water, a little. What stays behind looks to us like a second hill.',
    ],
    [
      'ruth',
      'The earth turns once a day beneath both hills. So a harbour passes two of them: two high tides a day.',
    ],
    ['sam', 'But they come later every day. On Monday it was noon, today it is almost three.'],
    [
      'ruth',
      'Well observed. While the earth turns, the moon walks on. We need about fifty minutes more to catch up with it, so each day the tide is fifty minutes later.',
    ],
    [
      'ruth',
      'Now the sun. It pulls too, not quite half as much. At new moon and full moon both pull along the same line, and the tide is large. We call it a spring tide.',
    ],
    ['leo', 'Because it is in spring?'],
    ['ruth', 'No, because the water springs up. It happens every two weeks, all year.'],
    [
      'ruth',
      'At half moon the sun pulls across. The hills are flatter, and the tide is small: a neap tide.',
    ],
    ['sam', 'So if I want to walk out to the old wreck, I should wait for a full moon.'],
    [
      'ruth',
      'For a full or a new moon, and a day or two more, because the sea is slow. And be back two hours after the lowest water, please.',
    ],
    [
      'ruth',
      'For next week: take the tide table of our harbour, and find the day in June with the lowest water. Then look what the moon does on that day.',
    ],
  ],
  summary:
    'The difference in the moon’s pull makes two bulges of water, under which the earth turns. Sun and moon together give spring tides, across each other neap tides.',
  // Ids link the entries: 'spring' and 'neap' both name 'bulge' as prerequisite, so the bulge has
  // to be understood first, and the wreck example points to 'spring'. In the first practice item
  // `correctOptionIds` holds option ids, not texts or positions: 'b' selects "Two". The `case` of
  // an answer must suit its item type, 'choiceAnswer' for the single choice and 'textAnswer' for
  // the short answer. Graph edges run from `fromNodeId` to `toNodeId` and read as sentences, for
  // example moon, raises, tide. The edge from table to tide has no `sources`, while the other
  // edges quote the lesson. Phrases for `said` must keep the exact wording and capitals of the
  // lines.
  sections: ({ said, who }) => [
    section('Chapters', 'chaptersTemplate', {
      chapters: [
        {
          title: 'Two hills of water',
          summary:
            'The pull of the moon is not the same everywhere on the earth; the difference stretches the sea.',
          keyPoints: [
            'One bulge faces the moon, one lies opposite',
            'A harbour passes both each day',
          ],
          sources: said('two bulges'),
        },
        {
          title: 'Fifty minutes later',
          summary: 'The moon moves on while the earth turns, so the tide comes later every day.',
          sources: said('the moon walks on'),
        },
        {
          title: 'Spring and neap',
          summary: 'The sun strengthens the tide at new and full moon and weakens it at half moon.',
          sources: said('We call it a spring tide'),
        },
      ],
    }),
    section('Ideas to keep', 'knowledgePointsTemplate', {
      knowledgePoints: [
        {
          knowledgePointId: 'bulge',
          title: 'Tidal bulge',
          definition: 'Water raised by the difference in the moon’s pull across the earth.',
          explanation:
            'The far side has one as well: there the earth is pulled away from under the water.',
          relatedKnowledgePointIds: ['spring'],
          sources: said('looks to us like a second hill'),
        },
        {
          knowledgePointId: 'spring',
          title: 'Spring tide',
          definition: 'A large tide at new and full moon, when sun and moon pull along one line.',
          explanation: 'It has nothing to do with the season.',
          prerequisiteKnowledgePointIds: ['bulge'],
          sources: said('the water springs up'),
        },
        {
          knowledgePointId: 'neap',
          title: 'Neap tide',
          definition: 'A small tide at half moon, when the sun pulls across the moon.',
          prerequisiteKnowledgePointIds: ['bulge'],
          relatedKnowledgePointIds: ['spring'],
          sources: said('a neap tide'),
        },
      ],
    }),
    section('An example', 'examplesTemplate', {
      examples: [
        {
          exampleId: 'wreck',
          title: 'When can one walk to the wreck?',
          context: 'The old wreck lies dry only at very low water.',
          explanationSteps: [
            'Low water is lowest when the tide is large.',
            'The tide is large at new and full moon.',
            'The sea lags behind by a day or two.',
          ],
          takeaway: 'Go one or two days after a new or full moon, and turn back in time.',
          relatedKnowledgePointIds: ['spring'],
          sources: said('walk out to the old wreck'),
        },
      ],
    }),
    section('Check yourself', 'practiceTemplate', {
      items: [
        {
          practiceItemId: 'count',
          type: PracticeItemType.SINGLE_CHOICE,
          question: 'How many high tides does a harbour usually have in a day?',
          options: [
            { optionId: 'a', content: 'One' },
            { optionId: 'b', content: 'Two' },
            { optionId: 'c', content: 'Four' },
          ],
          answer: { case: 'choiceAnswer', value: { correctOptionIds: ['b'] } },
          explanation: 'The harbour passes both bulges while the earth turns once.',
          difficulty: PracticeDifficulty.EASY,
          relatedKnowledgePointIds: ['bulge'],
          sources: said('two high tides a day'),
        },
        {
          practiceItemId: 'later',
          type: PracticeItemType.SHORT_ANSWER,
          question: 'Why is high water later every day?',
          answer: {
            case: 'textAnswer',
            value: {
              answer: 'The moon moves on, and the earth needs about fifty minutes to catch up.',
            },
          },
          difficulty: PracticeDifficulty.MEDIUM,
          sources: said('fifty minutes more'),
        },
      ],
    }),
    section('How it hangs together', 'knowledgeGraphTemplate', {
      nodes: [
        {
          nodeId: 'ruth',
          label: 'Ruth',
          type: KnowledgeGraphNodeType.PERSON,
          speakerRef: who('ruth'),
        },
        { nodeId: 'moon', label: 'Moon', type: KnowledgeGraphNodeType.TOPIC },
        { nodeId: 'sun', label: 'Sun', type: KnowledgeGraphNodeType.TOPIC },
        { nodeId: 'tide', label: 'Tide', type: KnowledgeGraphNodeType.TOPIC },
        { nodeId: 'table', label: 'Tide table', type: KnowledgeGraphNodeType.ARTIFACT },
      ],
      edges: [
        {
          fromNodeId: 'moon',
          toNodeId: 'tide',
          label: 'raises',
          sources: said('The moon pulls on the sea'),
        },
        {
          fromNodeId: 'sun',
          toNodeId: 'tide',
          label: 'strengthens or weakens',
          sources: said('It pulls too'),
        },
        { fromNodeId: 'table', toNodeId: 'tide', label: 'foretells' },
        {
          fromNodeId: 'ruth',
          toNodeId: 'table',
          label: 'sets as homework',
          sources: said('take the tide table'),
        },
      ],
    }),
  ],
};
