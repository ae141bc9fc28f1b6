/*
 * Computes the next circle for each edit without changing the old one, which is what lets the
 * panel undo a deletion by storing the earlier value. People are matched by id or object identity,
 * relations by `edgeKey`.
 */
import { edgeKey, type GraphEdge } from '#features/people/graph/graphPerson.ts';
import { type DemoPerson, newestFirst } from './demoPeople.ts';

/** People and the relations between them. */
export interface DemoCircle {
  people: readonly DemoPerson[];
  relations: readonly GraphEdge[];
}

export const isEndOf = ({ a, b }: GraphEdge, id: string): boolean => a === id || b === id;

export const withoutPerson = ({ people, relations }: DemoCircle, id: string): DemoCircle => ({
  people: people.filter((person) => person.id !== id),
  relations: relations.filter((relation) => !isEndOf(relation, id)),
});

export const withName = ({ people, relations }: DemoCircle, id: string, name: string) => ({
  people: people.map((person) => (person.id === id ? { ...person, name } : person)),
  relations,
});

/** Merges `source` into `target`. If both know the same person, only one of the two relations is kept. */
export function merged(circle: DemoCircle, source: DemoPerson, target: DemoPerson): DemoCircle {
  // Keys of the relations seen so far, after the ids were replaced. The first of two equal
  // relations is kept, along with its label.
  const known = new Set<string>();
  // Moves the ends of relations from the source to the target.
  const idOf = (id: string) => (id === source.id ? target.id : id);
  return {
    people: circle.people
      .filter((person) => person !== source)
      .map((person) =>
        person === target
          ? {
              ...target,
              alias: target.alias || source.name,
              ev: newestFirst([...target.ev, ...source.ev]),
            }
          : person,
      ),
    relations: circle.relations
      .map((relation) => ({ ...relation, a: idOf(relation.a), b: idOf(relation.b) }))
      .filter((relation) => {
        const key = edgeKey(relation);
        // A relation between the two merged people now has the target at both ends and is dropped.
        const isNew = relation.a !== relation.b && !known.has(key);
        known.add(key);
        return isNew;
      }),
  };
}

/**
 * Does not look for an existing relation of the pair; the detail prevents duplicates by offering
 * only people without one.
 */
export const withRelation = ({ people, relations }: DemoCircle, relation: GraphEdge) => ({
  people,
  relations: [...relations, relation],
});

export const withoutRelation = ({ people, relations }: DemoCircle, relation: GraphEdge) => ({
  people,
  relations: relations.filter((each) => edgeKey(each) !== edgeKey(relation)),
});

/**
 * Both ends stay as they are, so the open detail of the edge keeps its key and remains mounted.
 */
export const withLabel = (
  { people, relations }: DemoCircle,
  relation: GraphEdge,
  label: string,
) => ({
  people,
  relations: relations.map((each) =>
    edgeKey(each) === edgeKey(relation) ? { ...each, label } : each,
  ),
});
