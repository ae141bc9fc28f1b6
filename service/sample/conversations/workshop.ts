/*
 * Holds one scripted talk between three people who plan to move a workshop, and turns it into
 * dates, a flowchart, a price table and a settled disagreement. The sections come from a function
 * that receives `said` and `who`, so evidence and speakers are looked up when it is called. One
 * condition runs through all of it: the lathe moves only after the electrician has found the
 * socket working. The dialogue, the summary, the timeline and the flowchart each state that
 * condition in their own words, so a change to the plan has to reach all four.
 */
import { FlowchartNodeType } from '#schema/agent/summary/v1/section_diagrams_pb.ts';
import { ConflictStatus, ConflictType } from '#schema/agent/summary/v1/section_meeting_pb.ts';
import { section } from '../../summary/section.ts';
import type { Conversation } from '../conversation.ts';

/**
 * The dates depend on each other: Mill Lane is free from the twentieth, the electrician comes on
 * the twenty-first, the lathe follows on the twenty-third, and the keys go back on the
 * twenty-ninth, one day before the limit of the thirtieth. Moving one date can break "ten days" or
 * "one day to spare" in the dialogue. The lines spell the days out, while the summary and the
 * timeline write them as figures, so a search for "23rd" does not find the spoken line.
 */
export const workshop: Conversation = {
  title: 'Moving the workshop to Mill Lane',
  language: 'en',
  daysAgo: 9,
  hour: 18,
  speakers: { sam: 'Sam', nadia: 'Nadia', tomek: 'Tomek' },
  lines: [
    [
      'nadia',
      'The landlord called. We must be out of the old workshop by the thirtieth, and Mill Lane is free from the twentieth.',
    ],
    [
      'tomek',
      'Ten days, then. That is enough if the lathe goes first. Without the lathe the rest is boxes.',
    ],
    ['sam', 'How heavy is it?'],
    [
      'tomek',
      'Four hundred kilos. We need a van with a tail lift, and four people who have slept.',
    ],
    [
      'nadia',
      'I asked three firms. Hartley wants three hundred and ten with a driver, Box and Sons two hundred and sixty, but only on weekdays. Renting a van costs ninety, and we drive.',
    ],
    ['sam', 'I would rather rent. We are four, and the street is two kilometres away.'],
    [
      'tomek',
      'And I would rather not explain to Hartley’s insurance why I dropped a lathe. Let them carry it. It is their job.',
    ],
    ['nadia', 'You are both right. The lathe with Hartley, the boxes with our own van?'],
    ['tomek', 'That I can live with.'],
    ['sam', 'Me too. Is there power in Mill Lane for the lathe?'],
    [
      'nadia',
      'There is a three-phase socket, but nobody knows whether it works. The electrician comes on the twenty-first.',
    ],
    [
      'tomek',
      'If it does not work, the lathe stays where it is until it does. I am not moving it twice.',
    ],
    [
      'sam',
      'So: electrician first. If the socket works, Hartley brings the lathe on the twenty-third, and we take the boxes on the weekend after.',
    ],
    ['nadia', 'And the cleaning and the keys on the twenty-ninth, one day to spare.'],
    ['tomek', 'I will bring coffee. And a very long extension lead.'],
  ],
  summary:
    'The workshop moves between the 20th and the 30th. A firm carries the lathe once the electrician has tested the socket; the boxes go in a rented van.',
  // Event times use the 'timeText' case because the talk names days without a month. The flowchart
  // holds a loop: with a dead socket the path is start, works, repair, works again, and only the
  // "yes" edge leads to the end node 'move'. In the table the keys of `cells` must equal the
  // `columnId` values, here firm, price and note. Its `map` gives every row the same evidence,
  // since Nadia names all three prices in one line. The conflict lists positions for Sam and Tomek
  // only; Nadia's compromise is the source of its resolution.
  sections: ({ said, who }) => [
    section('Dates', 'timelineTemplate', {
      events: [
        {
          time: { case: 'timeText', value: '20th' },
          title: 'Mill Lane is free',
          sources: said('free from the twentieth'),
        },
        {
          time: { case: 'timeText', value: '21st' },
          title: 'The electrician tests the socket',
          sources: said('The electrician comes'),
        },
        {
          time: { case: 'timeText', value: '23rd' },
          title: 'Hartley brings the lathe',
          content: 'Only if the socket works.',
          sources: said('Hartley brings the lathe'),
        },
        {
          time: { case: 'timeText', value: '29th' },
          title: 'Cleaning and keys',
          sources: said('the cleaning and the keys'),
        },
      ],
    }),
    section('The lathe', 'flowchartTemplate', {
      nodes: [
        { id: 'start', title: 'Electrician comes', type: FlowchartNodeType.START },
        {
          id: 'works',
          title: 'Does the socket work?',
          type: FlowchartNodeType.DECISION,
          sources: said('nobody knows whether it works'),
        },
        {
          id: 'repair',
          title: 'Repair it; the lathe waits',
          type: FlowchartNodeType.STEP,
          sources: said('I am not moving it twice'),
        },
        { id: 'move', title: 'Hartley moves the lathe', type: FlowchartNodeType.END },
      ],
      edges: [
        { fromNodeId: 'start', toNodeId: 'works' },
        { fromNodeId: 'works', toNodeId: 'move', label: 'yes' },
        { fromNodeId: 'works', toNodeId: 'repair', label: 'no' },
        { fromNodeId: 'repair', toNodeId: 'works' },
      ],
    }),
    section('Offers', 'tableTemplate', {
      columns: [
        { columnId: 'firm', title: 'Firm' },
        { columnId: 'price', title: 'Price' },
        { columnId: 'note', title: 'Note' },
      ],
      rows: [
        { rowId: 'hartley', cells: { firm: 'Hartley', price: '310', note: 'With a driver' } },
        { rowId: 'box', cells: { firm: 'Box and Sons', price: '260', note: 'Weekdays only' } },
        { rowId: 'own', cells: { firm: 'Rented van', price: '90', note: 'We drive and carry' } },
      ].map((row) => ({ ...row, sources: said('I asked three firms') })),
    }),
    section('Where we disagreed', 'conflictsTemplate', {
      conflicts: [
        {
          conflictId: 'carry',
          type: ConflictType.VIEWPOINT,
          title: 'Who carries the lathe?',
          description: 'Renting a van is cheap; a dropped lathe is not.',
          positions: [
            {
              speaker: who('sam'),
              position: 'Rent a van and carry it ourselves',
              rationale: 'Four people, two kilometres',
              sources: said('I would rather rent'),
            },
            {
              speaker: who('tomek'),
              position: 'Let a firm do it',
              rationale: 'They are insured',
              sources: said('It is their job'),
            },
          ],
          resolution: 'Hartley takes the lathe, the rest goes in a rented van.',
          status: ConflictStatus.RESOLVED,
          sources: said('You are both right'),
        },
      ],
    }),
  ],
};
