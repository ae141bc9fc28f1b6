/*
 * Chooses between the given people, a sample circle and an empty graph. Given people come first;
 * without them, the preview state decides, and the callbacks of the two other panels switch it.
 */
import { useState } from 'react';
import type { GraphEdge } from '#features/people/graph/graphPerson.ts';
import { type DemoPerson, demoPeople, demoRelations } from './demoPeople.ts';
import { DemoPeoplePanel } from './DemoPeoplePanel.tsx';

interface DemoPeopleSectionProps {
  people: readonly DemoPerson[];
  edges: readonly GraphEdge[];
  userName: string;
  defaultSelected?: string;
}

/** Shows a graph of people. If the list is empty, the visitor can open a preview with sample people. */
export function DemoPeopleSection({
  people,
  edges,
  userName,
  defaultSelected,
}: DemoPeopleSectionProps) {
  // `off` is separate from `idle` so that the empty graph gets the `leave` transition only after a
  // preview was closed.
  const [preview, setPreview] = useState<'idle' | 'on' | 'off'>('idle');
  if (people.length > 0)
    return <DemoPeoplePanel {...{ people, edges, userName, defaultSelected }} />;
  if (preview === 'on') {
    // The keys `sample` and `empty` make React mount a new panel at each switch. Otherwise the
    // panel would keep the circle from its first props.
    return (
      <DemoPeoplePanel
        key="sample"
        people={demoPeople}
        edges={demoRelations}
        userName={userName}
        transition="enter"
        onExitPreview={() => setPreview('off')}
      />
    );
  }
  return (
    <DemoPeoplePanel
      key="empty"
      people={[]}
      edges={[]}
      userName={userName}
      transition={preview === 'off' ? 'leave' : undefined}
      onPreview={() => setPreview('on')}
    />
  );
}
