/*
 * Holds the plans of two sample conferences as plain data, together with the types that describe
 * them. Times are relative to a main session, so the same plan fits whatever day the service first
 * starts on. Sessions point to venues by index and to speakers by key, and take the talk with its
 * recording from `harbour.ts` or `lending.ts`. `conferences.ts` turns each plan into stored
 * records.
 */
import { harbour } from './harbour.ts';
import { lending } from './lending.ts';
import { type Talk } from './talk.ts';

/**
 * One entry of the programme. Its start is the main start plus `from` minutes plus `daysLater`
 * days, and its end follows from `minutes`.
 */
export interface SampleSession {
  title: string;
  description: string;
  /**
   * Stored with the session as it is. Sessions without a track leave it out.
   */
  track?: string;
  /** Index in the list of venues. */
  venue: number;
  /** Start of this session, in minutes after the start of the main session. `daysLater` is added. */
  from: number;
  /**
   * Whole calendar days, so the session keeps its time of day even if clocks change in between.
   * Counts as 0 if undefined.
   */
  daysLater?: number;
  /**
   * Length of the session. It also decides whether the session is already over when the sample is
   * added.
   */
  minutes: number;
  /** Ids of the speakers. */
  speakers: string[];
  /** Sound, video and texts of the talk. */
  talk?: Talk;
  /**
   * A draft is added like the others, but with `published` set to false.
   */
  isDraft?: boolean;
}

export interface SampleConference {
  slug: string;
  name: string;
  description: string;
  /**
   * Name of a file in the `media` folder. Its extension must be one that `talkFiles.ts` has a type
   * for, such as `.svg`.
   */
  cover: string;
  location: string;
  organizer: string;
  /** Number of days since the main session. Undefined if the main session takes place now. */
  daysAgo?: number;
  /**
   * The order matters: it is both the sort order of the halls and what `venue` in a session counts
   * from, starting at 0.
   */
  venues: { slug: string; name: string; description: string; location: string }[];
  /**
   * The keys are the speaker ids that sessions list. An id without an entry here would give a
   * speaker without name, affiliation and title.
   */
  speakers: Record<string, { name: string; affiliation: string; title: string }>;
  /**
   * Must not be empty, because the first and last day of the conference are the minimum and
   * maximum of the session starts.
   */
  sessions: SampleSession[];
}

/**
 * Has no `daysAgo`, so the session with `from` 0 is the one that is on when the service first
 * starts. The walk runs from -90 to -30 and is over by then, the workshops begin 75 and 90 minutes
 * after the main start in different halls, and two sessions follow a day later, one of them a
 * draft. The description begins with a block between `---` lines. It must start at the first
 * character, and its indentation is part of the data. Its participants are written separately from
 * `speakers`, so change both.
 */
export const harbourDay: SampleConference = {
  slug: 'harbour-day',
  name: 'Harbour Day',
  description: `---
vorlane:
  version: 1
  participants_label: Who you will meet
  participants:
    - name: Inge Maas
      title: Tide reader
      organization: Harbour office
      bio: Reads the tide of this harbour since 1995, and has built three of its four gauges.
      topics:
        - Tides
        - Floods
        - Things that children can measure
    - name: Idris Cole
      title: Host
      organization: Radio Quay
      bio: Asks what everybody in the third row would like to know.
    - name: Wim Aalders
      title: Rope maker
      organization: The old ropewalk
      bio: Splices eyes into ropes as thick as an arm, and knows a knot for every sorrow.
---
Two days by the water, for everybody who lives with it.

## Come and listen
Every talk can be followed from here, too: its picture, its words in six languages, and its minutes as soon as it is over.

## How to get there
The fish hall stands at the end of the quay. The ferry lands beside it every half hour.
`,
  cover: 'harbour.svg',
  location: 'Fish hall, Old Quay',
  organizer: 'Friends of the Harbour',
  venues: [
    {
      slug: 'fish-hall',
      name: 'Fish hall',
      description: 'Two hundred seats, and coffee at the back.',
      location: 'Old Quay 1',
    },
    {
      slug: 'boat-house',
      name: 'Boat house',
      description: 'Benches, tools, and the pencil line on the wall.',
      location: 'Old Quay 7',
    },
  ],
  speakers: {
    'inge-maas': { name: 'Inge Maas', affiliation: 'Harbour office', title: 'Tide reader' },
    'idris-cole': { name: 'Idris Cole', affiliation: 'Radio Quay', title: 'Host' },
    'wim-aalders': { name: 'Wim Aalders', affiliation: 'The old ropewalk', title: 'Rope maker' },
  },
  sessions: [
    {
      title: 'A walk along the quay',
      description: 'Where the water stood, and where it will stand.',
      track: 'Outside',
      venue: 1,
      from: -90,
      minutes: 60,
      speakers: ['idris-cole'],
    },
    {
      title: harbour.title[0],
      description:
        'Thirty years of high and low water in this harbour, three things that they teach, and one wall that should be higher.',
      track: 'Water',
      venue: 0,
      from: 0,
      minutes: 60,
      speakers: ['inge-maas', 'idris-cole'],
      talk: harbour,
    },
    {
      title: 'Build a tide gauge in an hour',
      description: 'A drain pipe, a float and a sensor. Take it home and tell us your numbers.',
      track: 'Workshop',
      venue: 1,
      from: 75,
      minutes: 60,
      speakers: ['inge-maas'],
    },
    {
      title: 'Knots that hold, and knots that let go',
      description: 'Bring a piece of rope as long as you are tall.',
      track: 'Workshop',
      venue: 0,
      from: 90,
      minutes: 45,
      speakers: ['wim-aalders'],
    },
    {
      title: 'What should the harbour become?',
      description: 'Fishers, ferry and neighbours at one table.',
      track: 'Town',
      venue: 0,
      daysLater: 1,
      from: 0,
      minutes: 90,
      speakers: ['idris-cole', 'wim-aalders', 'inge-maas'],
    },
    {
      title: 'Fireworks, if the wind allows',
      description: '',
      venue: 1,
      daysLater: 1,
      from: 120,
      minutes: 30,
      speakers: [],
      isDraft: true,
    },
  ],
};

/**
 * Took place 15 days before the first start, so both sessions are over when they are added. The
 * first, from 0 to 45, has a talk and therefore gets a broadcast with transcript and minutes. The
 * second, from 60 to 105, has none and is just marked as ended. There is one venue, so each
 * `venue` is 0.
 */
export const sharingStreets: SampleConference = {
  slug: 'sharing-streets',
  name: 'Sharing Streets',
  description: `---
vorlane:
  version: 1
  participants:
    - name: Agnes Thorne
      title: Lender of tools
      organization: Mill Lane
      bio: Lends forty-two tools to her neighbours, against one sentence each.
      topics:
        - Tools
        - Trust
    - name: Mara Lindqvist
      title: Designer
      organization: Tool library
      bio: Wants to know why people give up half way, and usually finds a button.
---
What streets share when they begin to share: ladders, soup, children, and the time that is left.
`,
  cover: 'lending.svg',
  location: 'Town library',
  organizer: 'Mill Lane Workshop',
  daysAgo: 15,
  venues: [
    {
      slug: 'reading-room',
      name: 'Reading room',
      description: 'The one with the tall windows.',
      location: 'First floor',
    },
  ],
  speakers: {
    'agnes-thorne': { name: 'Agnes Thorne', affiliation: 'Mill Lane', title: 'Lender of tools' },
    'mara-lindqvist': { name: 'Mara Lindqvist', affiliation: 'Tool library', title: 'Designer' },
  },
  sessions: [
    {
      title: lending.title[0],
      description: 'How one gate with a list on it changed a street.',
      track: 'Things',
      venue: 0,
      from: 0,
      minutes: 45,
      speakers: ['agnes-thorne', 'mara-lindqvist'],
      talk: lending,
    },
    {
      title: 'Soup for a whole street',
      description: 'One pot, forty bowls, and who washes up.',
      track: 'Food',
      venue: 0,
      from: 60,
      minutes: 45,
      speakers: ['mara-lindqvist'],
    },
  ],
};
