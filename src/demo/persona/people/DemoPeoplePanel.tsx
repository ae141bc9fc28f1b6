/*
 * Holds people and relations in one state value and hands them to the graph card, which calls back
 * to render the detail of a person or an edge. An edit passes the current circle through a
 * function from `peopleEdits.ts` and stores the result, so the graph and the detail change
 * together. Toasts report deletions, merges and new relations.
 */
import { useState } from 'react';
import type { GraphEdge } from '#features/people/graph/graphPerson.ts';
import { PeopleGraphCard } from '#features/people/graph/PeopleGraphCard.tsx';
import { Undo2Icon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { DemoEdgeDetail } from './DemoEdgeDetail.tsx';
import type { DemoPerson } from './demoPeople.ts';
import { DemoPersonDetail } from './DemoPersonDetail.tsx';
import {
  type DemoCircle,
  merged,
  withLabel,
  withName,
  withoutPerson,
  withoutRelation,
  withRelation,
} from './peopleEdits.ts';

interface DemoPeoplePanelProps {
  people: readonly DemoPerson[];
  edges: readonly GraphEdge[];
  userName: string;
  defaultSelected?: string;
  transition?: 'enter' | 'leave';
  onPreview?: () => void;
  onExitPreview?: () => void;
}

/** Shows a graph of people that the visitor can edit. The changes are lost when the panel is closed. */
export function DemoPeoplePanel({ people: given, edges, ...graph }: DemoPeoplePanelProps) {
  const showToast = useToast();
  // The props give only the first value; later changes to them do not reach a mounted panel. One
  // state for both lists lets a person and their relations disappear in a single update.
  const [circle, setCircle] = useState<DemoCircle>({ people: given, relations: edges });
  const { people, relations } = circle;
  // The id must belong to someone in the current circle. The `!` only silences the type checker,
  // and reading `name` of a missing person would throw.
  const personOf = (id: string) => people.find((person) => person.id === id)!;
  const namesOf = ({ a, b }: GraphEdge) => `「${personOf(a).name}」与「${personOf(b).name}」`;

  function remove(person: DemoPerson): void {
    setCircle(withoutPerson(circle, person.id));
    showToast(`已删除「${person.name}」`, 'info', {
      action: {
        label: '撤销',
        icon: <Undo2Icon size={14} />,
        // This `circle` is the value from the render in which the deletion was requested, so
        // storing it brings back the person and their relations in one step.
        onClick: () => setCircle(circle),
      },
    });
  }

  function removeRelation(relation: GraphEdge): void {
    setCircle(withoutRelation(circle, relation));
    showToast(`已移除${namesOf(relation)}的关系`, 'info');
  }

  return (
    <PeopleGraphCard
      {...graph}
      people={people}
      edges={relations}
      renderPerson={({ id }, actions) => (
        <DemoPersonDetail
          key={id}
          {...actions}
          person={personOf(id)}
          circle={circle}
          onRename={(name) => setCircle(withName(circle, id, name))}
          onDelete={() => remove(personOf(id))}
          onMerge={(target) => {
            setCircle(merged(circle, personOf(id), target));
            // The source has left the circle, so the selection moves on to the target. `personOf`
            // in the next line still finds the source, because it reads the circle of this render.
            actions.selectPerson(target.id);
            showToast(`已将「${personOf(id).name}」合并到「${target.name}」`, 'success');
          }}
          onAddRelation={(otherId, label) => {
            const relation = { a: id, b: otherId, label };
            setCircle(withRelation(circle, relation));
            showToast(`已添加${namesOf(relation)}的关系`, 'success');
          }}
          onRemoveRelation={removeRelation}
        />
      )}
      renderEdge={(edge, selectPerson) => (
        <DemoEdgeDetail
          key={`${edge.a} ${edge.b}`}
          edge={edge}
          ends={[personOf(edge.a), personOf(edge.b)]}
          selectPerson={selectPerson}
          onRelabel={(label) => setCircle(withLabel(circle, edge, label))}
          onRemove={() => removeRelation(edge)}
        />
      )}
    />
  );
}
