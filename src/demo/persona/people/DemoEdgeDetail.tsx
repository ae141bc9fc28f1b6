/*
 * Renders the details of one relation: a button for each person, the label as text or as an inline
 * field, and buttons to edit and remove. The relation belongs to the parent, so a saved label goes
 * up through `onRelabel` and comes back in `edge`. Only the choice between text and field is kept
 * here.
 */
import { useState } from 'react';
import type { GraphEdge } from '#features/people/graph/graphPerson.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowLeftRightIcon, PencilIcon, Trash2Icon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import type { DemoPerson } from './demoPeople.ts';
import { InlineEditor } from './InlineEditor.tsx';

interface DemoEdgeDetailProps {
  edge: GraphEdge;
  /**
   * The people at `a` and `b` of the edge, shown from left to right in this order.
   */
  ends: readonly [DemoPerson, DemoPerson];
  selectPerson: (id: string) => void;
  onRelabel: (label: string) => void;
  onRemove: () => void;
}

/** Shows how two people know each other, and lets the visitor change that relation. */
export function DemoEdgeDetail({
  edge,
  ends,
  selectPerson,
  onRelabel,
  onRemove,
}: DemoEdgeDetailProps) {
  // The editor is mounted only while this is true, so each opening starts from the current label
  // and unsaved text is dropped.
  const [isEditing, setEditing] = useState(false);
  const close = () => setEditing(false);
  const [one, other] = ends.map(({ id, name, type }) => (
    <button key={id} type="button" className="vl-edge-end" onClick={() => selectPerson(id)}>
      <span aria-hidden>
        <Avatar name={name} size={44} />
      </span>
      <b>{name}</b>
      <span className="text-xs text-muted">{type}</span>
    </button>
  ));
  return (
    <>
      <h3>两人之间的关系</h3>
      <div className="vl-edge-ends">
        {one}
        <ArrowLeftRightIcon size={18} className="text-muted" />
        {other}
      </div>
      <section className="grid gap-1">
        <h4>关系</h4>
        {isEditing ? (
          <InlineEditor
            label="关系"
            value={edge.label}
            action="保存"
            onSave={(label) => {
              // A new label leaves the ids of both ends, and so the key that the panel gives this
              // component, unchanged. The editor therefore has to be closed here.
              onRelabel(label);
              close();
            }}
            onClose={close}
          />
        ) : (
          <p>{edge.label}</p>
        )}
      </section>
      <div className="flex flex-wrap gap-2">
        <Button
          variant="secondary"
          size="sm"
          aria-pressed={isEditing}
          onClick={() => setEditing(!isEditing)}
        >
          <PencilIcon size={14} />
          编辑关系
        </Button>
        <Button variant="secondary" size="sm" onClick={onRemove}>
          <Trash2Icon size={14} />
          删除
        </Button>
      </div>
      <p className="text-xs text-muted">点击任一人查看其详情；Esc 取消选择。</p>
    </>
  );
}
