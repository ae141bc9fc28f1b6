import { VorlaneProfileRelationType as Role } from '#schema/common/v1/relation_pb.ts';
import { ProfileResourceOrigin } from '#schema/vorlane/profile/v1/origin_pb.ts';
import { addEdge } from '../../profile/edges.ts';
import { addRelation } from '../../profile/people.ts';
import { evidenceOf, type Line } from '../../profile/spokenLines.ts';
import type { Store } from '../../store.ts';
import type { Random } from './random.ts';
import { firstNames, lastNames } from './yearTexts.ts';

/** Roles of the people around Maud, each with the number of people who have it. */
const circle: [Role, number, custom?: string][] = [
  [Role.SPOUSE, 1],
  [Role.FAMILY, 12],
  [Role.MENTOR, 7],
  [Role.FRIEND, 90],
  [Role.COLLEAGUE, 120],
  [Role.COLLABORATOR, 150],
  [Role.OTHER, 60, 'Neighbour'],
  [Role.OTHER, 60, 'From the choir'],
];

export function nameOf(index: number): string {
  const first = index % firstNames.length;
  const last = (first + Math.floor(index / firstNames.length)) % lastNames.length;
  return `${firstNames[first]} ${lastNames[last]}`;
}

/** Adds the people around Maud. `lines` contains what some of them have said to her, as evidence. */
export function addPeople(
  { state }: Store,
  uid: number,
  lines: ReadonlyMap<string, Line[]>,
  random: Random,
): void {
  const roles = circle.flatMap(([type, count, customType]) =>
    Array.from({ length: count }, () => [{ type, customType }]),
  );
  const people = roles.map((each, index) =>
    addRelation(state, uid, {
      personName: nameOf(index),
      roles: each,
      reciprocalRoles: each,
      evidence: lines.get(nameOf(index))?.map(evidenceOf),
      origin: index % 3 ? ProfileResourceOrigin.KG_INFERRED : ProfileResourceOrigin.USER_CREATED,
    }),
  );
  people.slice(1).forEach((person, index) => {
    // Most people know somebody who was added before them, often one of the first.
    const other = people[random.lowBelow(index + 1)]!;
    if (random.next() < 0.7)
      addEdge(state, uid, {
        fromRelationId: other.relationId,
        to: { case: 'toRelationId', value: person.relationId },
        roles: [{ type: random.pick([Role.FRIEND, Role.COLLEAGUE, Role.FAMILY]) }],
      });
  });
}
