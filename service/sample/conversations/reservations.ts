/*
 * Holds one scripted team meeting about abandoned tool reservations, together with the structured
 * summary that belongs to it. The script is a list of pairs, a speaker key and the words spoken,
 * and the keys come from the small table of speakers above it. The sections are not built when the
 * module loads: they come from a function whose caller passes in `said` and `who`. Through these
 * two, each summary entry names its evidence by a phrase from the script and its person by speaker
 * key, so no line numbers are written down here. Script and sections therefore have to be edited
 * together.
 */
import {
  MeetingAttendanceStatus,
  MeetingParticipantRole,
  RiskIssueSeverity,
  RiskIssueStatus,
  RiskIssueType,
} from '#schema/agent/summary/v1/section_meeting_pb.ts';
import { CausalStatus, SectionPresentation } from '#schema/agent/summary/v1/section_notes_pb.ts';
import { TaskStatus } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { section } from '../../summary/section.ts';
import type { Conversation } from '../conversation.ts';

/**
 * The first element of each line must be a key of `speakers`, such as 'idris', not the display
 * name 'Idris'. Line order carries meaning, because later lines answer earlier ones: Idris asks
 * when reminders go out without an hour, and Chloe's reply directly after it gives nine, one and
 * five o'clock, which the summary repeats as a note and as an answered question. The time is given
 * as `daysAgo` and `hour`, so no calendar date is fixed here. Weekdays inside the dialogue, such
 * as Wednesday for the calls and Friday for the calendar, are plain text and do not follow from
 * `daysAgo`.
 */
export const reservations: Conversation = {
  title: 'Why reservations get abandoned',
  language: 'en',
  daysAgo: 1,
  hour: 10,
  speakers: { sam: 'Sam', mara: 'Mara', idris: 'Idris', chloe: 'Chloe' },
  lines: [
    [
      'sam',
      'Morning, everyone. One question today: why do four out of ten people who start reserving a tool never finish?',
    ],
    [
      'mara',
      'I watched thirty of those sessions last night. Most of them stop on the pick-up page, right where we ask for a time.',
    ],
    [
      'idris',
      'The calendar takes almost three seconds to appear there. It asks the lender’s calendar first, and only then draws anything.',
    ],
    [
      'chloe',
      'That fits the messages I get. People write that the page is empty, so they go back and try another drill.',
    ],
    ['sam', 'So it may be speed, not the question itself.'],
    [
      'mara',
      'Partly. I also think a fixed hour feels like an appointment. Half of the lenders answer “any time after six” anyway.',
    ],
    [
      'chloe',
      'Right, and borrowers apologise in the chat for being ten minutes late. They should not have to.',
    ],
    [
      'idris',
      'We could draw the week at once and fill in the busy hours when they arrive. That is two days of work, maybe three.',
    ],
    ['sam', 'And replace the exact hour by morning, afternoon and evening?'],
    [
      'mara',
      'Yes. Three big buttons instead of a wheel. I have a sketch, I can test it with five people before Thursday.',
    ],
    [
      'idris',
      'One thing worries me. Reminders are sent an hour before pick-up. Without an hour, I do not know when to send them.',
    ],
    [
      'chloe',
      'Send them at nine for the morning, at one for the afternoon, at five for the evening. Nobody needs more than that.',
    ],
    [
      'sam',
      'Good. Then we decide it: day parts instead of hours, for everyone, not as an experiment.',
    ],
    ['mara', 'What about the hire shops? They have opening times, they might insist on an hour.'],
    ['sam', 'There are six of them. Chloe, could you ring them this week and ask?'],
    ['chloe', 'I will call all six by Wednesday.'],
    [
      'idris',
      'If even one of them needs exact hours we keep the old wheel for shops, and that doubles the testing.',
    ],
    [
      'sam',
      'Let us wait for the calls before we worry. Idris starts with the calendar, because that helps either way.',
    ],
    ['idris', 'Fine. You will have it on the test server on Friday.'],
    ['mara', 'And do we tell the lenders beforehand, or do we just switch?'],
    ['sam', 'I do not know yet. Let me sleep on that one. Thanks, all of you, that was quick.'],
  ],
  summary:
    'Borrowers give up on the pick-up page because the calendar is slow and an exact hour feels like an appointment. The team replaces hours by parts of the day.',
  // Every phrase given to `said` occurs word for word in one of the lines above: 'call all six by
  // Wednesday' comes from Chloe's promise. Reword a line and its phrase must change too. Display
  // names are typed out again beside `who(...)`, so renaming a speaker means editing both places.
  // The `map` over the participants adds PRESENT after the spread, so it would win over a status
  // set on a single person. `resolution` is a oneof: 'open' carries true, while 'answered' carries
  // an object with the answer. The id 'shops' names both a task and a risk, in separate id fields.
  sections: ({ said, who }) => [
    section('Meeting', 'meetingOverviewTemplate', {
      objective: 'Find out why four out of ten people who start a reservation never finish it.',
      participants: [
        {
          participantId: 'p1',
          displayName: 'Sam',
          speakerRef: who('sam'),
          role: MeetingParticipantRole.HOST,
        },
        {
          participantId: 'p2',
          displayName: 'Mara',
          speakerRef: who('mara'),
          role: MeetingParticipantRole.ATTENDEE,
        },
        {
          participantId: 'p3',
          displayName: 'Idris',
          speakerRef: who('idris'),
          role: MeetingParticipantRole.ATTENDEE,
        },
        {
          participantId: 'p4',
          displayName: 'Chloe',
          speakerRef: who('chloe'),
          role: MeetingParticipantRole.ATTENDEE,
        },
      ].map((each) => ({ ...each, attendanceStatus: MeetingAttendanceStatus.PRESENT })),
      sources: said('One question today'),
    }),
    section('Notes', 'fullContentTemplate', {
      sections: [
        {
          title: 'Why people stop',
          presentation: SectionPresentation.CAUSAL_ANALYSIS,
          items: [
            {
              text: 'The calendar needs almost three seconds before it shows anything.',
              causalStatus: CausalStatus.CONFIRMED_CAUSE,
              sources: said('almost three seconds'),
            },
            {
              text: 'An exact hour feels like an appointment.',
              causalStatus: CausalStatus.HYPOTHESIS,
              sources: said('feels like an appointment'),
            },
            {
              text: 'An empty page sends people back to look for another tool.',
              causalStatus: CausalStatus.CONFIRMED_CAUSE,
              sources: said('the page is empty'),
            },
          ],
        },
        {
          title: 'What changes',
          items: [
            {
              text: 'The week is drawn at once; busy hours appear as they arrive.',
              sources: said('draw the week at once'),
            },
            {
              text: 'Three buttons take the place of the hour wheel: morning, afternoon, evening.',
              sources: said('Three big buttons'),
            },
            {
              text: 'Reminders go out at nine, at one and at five.',
              sources: said('Send them at nine'),
            },
          ],
        },
      ],
    }),
    section('Decisions', 'decisionsTemplate', {
      decisions: [
        {
          title: 'Parts of the day instead of hours',
          content:
            'Borrowers choose morning, afternoon or evening. It applies to everyone at once.',
          reason: 'Half of the lenders answer “any time after six” anyway.',
          ownerDisplayName: 'Sam',
          ownerSpeaker: who('sam'),
          sources: said('Then we decide it'),
        },
      ],
    }),
    section('To do', 'todoTemplate', {
      tasks: [
        {
          taskId: 'calendar',
          title: 'Draw the calendar before the busy hours arrive',
          content: 'Put it on the test server by Friday.',
          assigneeDisplayName: 'Idris',
          assigneeSpeaker: who('idris'),
          status: TaskStatus.IN_PROGRESS,
          sources: said('on the test server on Friday'),
        },
        {
          taskId: 'buttons',
          title: 'Test the three buttons with five people',
          assigneeDisplayName: 'Mara',
          assigneeSpeaker: who('mara'),
          status: TaskStatus.PENDING,
          sources: said('test it with five people'),
        },
        {
          taskId: 'shops',
          title: 'Ring the six hire shops and ask whether they need exact hours',
          assigneeDisplayName: 'Chloe',
          assigneeSpeaker: who('chloe'),
          status: TaskStatus.PENDING,
          sources: said('call all six by Wednesday'),
        },
      ],
    }),
    section('Risks', 'risksIssuesTemplate', {
      items: [
        {
          riskIssueId: 'shops',
          type: RiskIssueType.RISK,
          title: 'Hire shops may insist on exact hours',
          description: 'Then the old wheel stays for shops.',
          severity: RiskIssueSeverity.MEDIUM,
          impact: 'Testing takes twice as long.',
          mitigation: 'Chloe asks all six shops before anything is built for them.',
          ownerDisplayName: 'Chloe',
          ownerSpeaker: who('chloe'),
          status: RiskIssueStatus.OPEN,
          sources: said('doubles the testing'),
        },
      ],
    }),
    section('Open questions', 'questionsTemplate', {
      questions: [
        {
          question: 'Do lenders hear about the change beforehand?',
          resolution: { case: 'open', value: true },
          sources: said('tell the lenders beforehand'),
        },
        {
          question: 'When are reminders sent if there is no hour?',
          resolution: { case: 'answered', value: { answer: 'At nine, at one and at five.' } },
          sources: said('I do not know when to send them'),
        },
      ],
    }),
  ],
};
