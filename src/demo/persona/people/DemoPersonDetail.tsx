/*
 * Renders everything about one person and offers the edits on them. The lists of relations, merge
 * targets and possible new acquaintances are derived from the circle on each render, so they
 * follow every edit without state of their own. The only state is which of the three small editors
 * is open. Edits go up through the callbacks, and the panel answers with a new person and circle.
 * The panel uses the person's id as the key, so another selection starts with all editors closed.
 */
import { useState } from 'react';
import { edgeKey, type GraphEdge } from '#features/people/graph/graphPerson.ts';
import type { SelectionActions } from '#features/people/graph/useGraphSelection.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { MergeIcon, PencilIcon, PlusIcon, Trash2Icon, XIcon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import type { DemoPerson } from './demoPeople.ts';
import { InlineEditor } from './InlineEditor.tsx';
import { type DemoCircle, isEndOf } from './peopleEdits.ts';
import { PersonChips } from './PersonChips.tsx';

interface DemoPersonDetailProps extends SelectionActions {
  person: DemoPerson;
  /**
   * Must contain `person` and both ends of each of their relations, because the other end is
   * looked up here without a check.
   */
  circle: DemoCircle;
  onRename: (name: string) => void;
  onDelete: () => void;
  /**
   * Called directly by a click on a chip, with no confirmation. The merge mode is not closed here,
   * as the panel selects the target next and its detail is a new element with another key.
   */
  onMerge: (target: DemoPerson) => void;
  /**
   * Receives only the other end; the panel adds the id of this person as `a`.
   */
  onAddRelation: (otherId: string, label: string) => void;
  onRemoveRelation: (relation: GraphEdge) => void;
}

/** Shows a person's relation to the user, the people whom this person knows, and the evidence. */
export function DemoPersonDetail({
  person,
  circle: { people, relations },
  selectPerson,
  selectEdge,
  onRename,
  onDelete,
  onMerge,
  onAddRelation,
  onRemoveRelation,
}: DemoPersonDetailProps) {
  // One value instead of three flags, so that opening one editor closes the other. Undefined means
  // that none is open.
  const [mode, setMode] = useState<'edit' | 'merge' | 'add'>();
  const { id, name, alias, type, typeTone, last, ev } = person;
  // From `edit`, a click on merge gives `merge`, and a second click on merge gives undefined.
  const toggle = (next: typeof mode) => setMode(mode === next ? undefined : next);
  const close = () => setMode(undefined);
  // Only people of the same type can be merged, for example the two friends in the sample data
  // with each other. If nobody else has the type, the merge button is disabled.
  const mergeable = people.filter((other) => other.id !== id && other.type === type);
  const own = relations.filter((relation) => isEndOf(relation, id));
  // A relation may name this person at either end, so the other one is whichever id differs. For
  // the person `jm`, both `jm`–`zk` and `bs`–`jm` belong in the list, and they give `zk` and `bs`.
  const otherEnd = ({ a, b }: GraphEdge) => (a === id ? b : a);
  // The lookup relies on the edits in `peopleEdits.ts`: deleting a person also drops their
  // relations, and merging moves them to the target, so no relation points to a missing person.
  const related = own.map((relation) => ({
    relation,
    other: people.find((each) => each.id === otherEnd(relation))!,
  }));
  // Leaves out this person and everybody they already know, so that a pair cannot get a second
  // relation from here. In the sample data `jm` knows 3 of the 20 others, which leaves 17.
  const strangers = people.filter(
    (each) => each.id !== id && !own.some((relation) => isEndOf(relation, each.id)),
  );

  return (
    <>
      <div className="vl-person-head">
        <span aria-hidden>
          <Avatar name={name} size={44} />
        </span>
        <div className="grid min-w-0 flex-1 justify-items-start gap-1">
          {mode === 'edit' ? (
            <InlineEditor
              label="姓名"
              value={name}
              action="保存"
              onSave={(typed) => {
                // Renaming keeps the id, so this component stays mounted and has to leave the edit
                // mode itself.
                onRename(typed);
                close();
              }}
              onClose={close}
            >
              <Button variant="ghost" size="sm" onClick={close}>
                取消
              </Button>
            </InlineEditor>
          ) : (
            <h3>{name}</h3>
          )}
          <span>
            <span className={`vl-relation-chip vl-relation--${typeTone}`}>{type}</span>
            {alias && <span className="ml-2 text-xs text-muted">也叫 {alias}</span>}
          </span>
        </div>
      </div>
      <p className="text-muted">
        {`用户与${name}的关系是${type}${alias && `，有时也称其为「${alias}」`}。最近一次提及是 ${last}。`}
      </p>
      <div className="flex flex-wrap gap-2">
        <Button
          variant="secondary"
          size="sm"
          aria-pressed={mode === 'edit'}
          onClick={() => toggle('edit')}
        >
          <PencilIcon size={14} />
          编辑
        </Button>
        <Button
          variant="secondary"
          size="sm"
          aria-pressed={mode === 'merge'}
          disabled={mergeable.length === 0}
          onClick={() => toggle('merge')}
        >
          <MergeIcon size={14} />
          合并
        </Button>
        <Button variant="secondary" size="sm" onClick={onDelete}>
          <Trash2Icon size={14} />
          删除
        </Button>
      </div>
      {mode === 'merge' && (
        <div className="grid gap-2">
          <p className="text-xs text-muted">{`把「${name}」合并到…（依据与别名会一并保留）`}</p>
          <PersonChips people={mergeable} onChoose={onMerge} />
        </div>
      )}

      <section className="grid grid-cols-1 gap-2">
        <div className="flex flex-wrap items-center justify-between gap-2">
          <h4>
            相关的人 <span className="text-muted">{related.length}</span>
          </h4>
          <Button
            variant="ghost"
            size="sm"
            aria-expanded={mode === 'add'}
            onClick={() => toggle('add')}
          >
            {mode !== 'add' && <PlusIcon size={14} />}
            {mode === 'add' ? '收起' : '添加关系'}
          </Button>
        </div>
        {mode === 'add' && (
          <NewRelation
            name={name}
            strangers={strangers}
            onClose={close}
            onAdd={(otherId, label) => {
              // The same person stays selected after this, so the form is closed here. That also
              // discards its chosen person and typed label.
              onAddRelation(otherId, label);
              close();
            }}
          />
        )}
        {related.length === 0 && <p className="text-muted">暂未发现和其他人的关联</p>}
        <ul className="-mx-2">
          {related.map(({ relation, other }) => (
            <li key={edgeKey(relation)} className="flex items-center">
              <button
                type="button"
                className="vl-people__way flex-1"
                onClick={() => selectPerson(other.id)}
              >
                <span aria-hidden>
                  <Avatar name={other.name} size={28} />
                </span>
                <span className="min-w-0 truncate font-medium">{other.name}</span>
              </button>
              <button
                type="button"
                className="vl-reach max-w-1/2"
                onClick={() => selectEdge(edgeKey(relation))}
              >
                <span className="vl-relation-chip vl-relation--me align-middle">
                  {relation.label}
                </span>
              </button>
              <IconButton
                className="vl-reach grid size-8 place-items-center text-muted hover:text-ink"
                aria-label={`移除与${other.name}的关系`}
                onClick={() => onRemoveRelation(relation)}
              >
                <XIcon size={14} />
              </IconButton>
            </li>
          ))}
        </ul>
      </section>

      <section className="grid grid-cols-1 gap-2">
        <h4>
          依据 <span className="text-muted">{ev.length}</span>
        </h4>
        <p className="text-xs text-muted">按时间倒序</p>
        <ol className="grid gap-3">
          {ev.map(({ date, src, text }, index) => (
            <li key={index} className="vl-person-evidence">
              <div className="min-w-0 flex-1">
                <p>{text}</p>
                <span className="text-xs text-muted">
                  {`${date.replaceAll('-', '.')} · 来自${src}`}
                </span>
              </div>
            </li>
          ))}
        </ol>
      </section>
    </>
  );
}

interface NewRelationProps {
  name: string;
  /** People who have no relation to this person yet. */
  strangers: readonly DemoPerson[];
  /**
   * Called only with a chosen person and a label that is trimmed and not empty.
   */
  onAdd: (id: string, label: string) => void;
  onClose: () => void;
}

/**
 * Collects the two parts of a relation: the chips set the person and the editor supplies the
 * label. They can be filled in either order, and saving is possible once both are there.
 */
function NewRelation({ name, strangers, onAdd, onClose }: NewRelationProps) {
  // A click on another chip replaces the choice; a click on the same chip keeps it.
  const [chosen, choose] = useState<DemoPerson>();
  return (
    <div className="grid gap-2 rounded-lg bg-surface p-3">
      <p className="text-xs text-muted">{`选择 ${name} 认识的人`}</p>
      <PersonChips people={strangers} chosen={chosen} onChoose={choose} />
      <InlineEditor
        label="关系"
        placeholder="关系，如：同一项目组"
        action="添加"
        canSave={chosen !== undefined}
        onSave={(label) => onAdd(chosen!.id, label)}
        onClose={onClose}
      />
    </div>
  );
}
