/*
 * Builds a user's profile: the people they know, the ties among those people, goals, and answers
 * about the persona. The people are backed by lines from stored conversations, so those have to be
 * added beforehand. Relations come before ties, because a tie needs the ids that the relations
 * receive.
 */
import { timestampFromDate } from '@bufbuild/protobuf/wkt';
import { VorlaneProfileRelationType } from '#schema/common/v1/relation_pb.ts';
import { ProfileGoalKind, ProfileGoalStatus } from '#schema/vorlane/profile/v1/goal_pb.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import { clockIn } from '../core/days.ts';
import { addEdge } from '../profile/edges.ts';
import { addGoal } from '../profile/goals.ts';
import { addRelation } from '../profile/people.ts';
import { answerPersona } from '../profile/persona.ts';
import { evidenceOf, linesSaid } from '../profile/spokenLines.ts';
import type { Store } from '../store.ts';

const { COLLEAGUE, COLLABORATOR, FRIEND, MENTOR, OTHER } = VorlaneProfileRelationType;

/** People with whom Sam speaks. `said` is part of a line that is quoted as evidence. */
const people = [
  {
    name: 'Mara',
    role: COLLEAGUE,
    description: 'Tests with people first',
    said: 'I have a sketch',
  },
  { name: 'Idris', role: COLLEAGUE, description: 'Builds the calendar', said: 'draw the week' },
  {
    name: 'Chloe',
    role: COLLEAGUE,
    description: 'Knows every lender',
    said: 'I will call all six',
  },
  { name: 'Nadia', role: FRIEND, description: 'Found Mill Lane', said: 'I asked three firms' },
  { name: 'Tomek', role: FRIEND, description: 'Minds the lathe', said: 'I will bring coffee' },
  { name: 'Ruth', role: MENTOR, description: 'Explains the sea', said: 'Well observed' },
  { name: 'Leo', role: OTHER, custom: 'Classmate', said: 'Because it is in spring' },
  { name: '林悦', role: FRIEND, description: '一起观鸟', said: '我今晚就约' },
];

/**
 * `from` and `to` have to be spelled exactly like a `name` in `people`, as they are looked up by
 * it. Ties link two of these people with each other, not with the user.
 */
const ties = [
  { from: 'Mara', to: 'Idris', role: COLLEAGUE },
  { from: 'Idris', to: 'Chloe', role: COLLEAGUE },
  { from: 'Nadia', to: 'Tomek', role: COLLABORATOR },
];

/** Adds what the service would have learned about a user who has recorded for some weeks. */
export async function addSampleProfile({ state, collections }: Store, uid: number): Promise<void> {
  // Read once, then searched again for each person.
  const lines = await linesSaid(collections, uid);
  // Adds the relations and remembers the id of each by name. Names have to be unique: a second
  // person of the same name would take over the entry, and ties would lead to the wrong one.
  const ids = new Map(
    people.map(({ name, role, custom, description, said }) => {
      // Roles such as colleague or friend hold in both directions, so they are repeated as
      // reciprocal. A mentor is the exception: Ruth is the user's mentor, but the user isn't hers.
      // Every line that contains `said` becomes evidence, and if none does, the person is added
      // with an empty list and no error.
      const relation = addRelation(state, uid, {
        personName: name,
        roles: [{ type: role, customType: custom }],
        reciprocalRoles: role === MENTOR ? [] : [{ type: role, customType: custom }],
        description,
        origin: ProfileResourceOrigin.KG_INFERRED,
        evidence: lines.filter(({ text }) => text.includes(said)).map(evidenceOf),
      });
      return [name, relation.relationId] as const;
    }),
  );
  // One list of roles serves both directions, which suits colleagues and collaborators. A
  // one-sided role would need a different `reciprocalRoles`.
  for (const { from, to, role } of ties) {
    const roles = [{ type: role }];
    addEdge(state, uid, {
      fromRelationId: ids.get(from),
      to: { case: 'toRelationId', value: ids.get(to)! },
      roles,
      reciprocalRoles: roles,
    });
  }
  // The goals differ on purpose in the fields they fill. This one has both progress, 6 of 10, and
  // a date 18 days ahead.
  addGoal(state, uid, {
    content: {
      title: 'Every second reservation gets finished',
      description: 'Day parts instead of hours, and a calendar that is there at once.',
      kind: ProfileGoalKind.MILESTONE,
    },
    progressCurrent: 6,
    progressTarget: 10,
    progressUnit: 'reservations',
    dueAt: timestampFromDate(clockIn(18, 18)),
  });
  // Has a date but no progress, as it is done in one go.
  addGoal(state, uid, {
    content: { title: 'Walk out to the old wreck', kind: ProfileGoalKind.ONE_TIME },
    dueAt: timestampFromDate(clockIn(5, 12)),
  });
  // Has progress but no date.
  addGoal(state, uid, {
    content: { title: 'Build something at Mill Lane each month', kind: ProfileGoalKind.HABIT },
    progressCurrent: 2,
    progressTarget: 12,
    progressUnit: 'things',
  });
  // The status is given outright, along with progress that has reached its target, 20 of 20. The
  // goals above leave the status out.
  addGoal(state, uid, {
    content: { title: 'Ask twenty lenders what they need', kind: ProfileGoalKind.ONE_TIME },
    status: ProfileGoalStatus.COMPLETED,
    progressCurrent: 20,
    progressTarget: 20,
    progressUnit: 'lenders',
  });
  // Values and goals are answered in two calls, each carrying only its own part.
  answerPersona(state, uid, { values: [2, 2, 6, 2, 2] });
  answerPersona(state, uid, { goals: { presets: ['creation', 'relationship'], custom: '' } });
}
