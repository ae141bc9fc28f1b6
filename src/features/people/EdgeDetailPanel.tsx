/*
 * Renders one edge of the graph: its two ends, a sentence for each direction that has roles, and
 * the buttons that edit or delete it. Names and loaded people come from the shared `PanelContext`.
 * The panel keeps no state and changes nothing itself, but hands each action to the callbacks it
 * is given.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelationEdge } from '#models/people/relationEdge.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowRightIcon, PencilIcon, Trash2Icon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { roleLabels } from './edit/roles.ts';
import type { SelectionActions } from './graph/useGraphSelection.ts';
import type { PanelContext } from './PersonDetailPanel.tsx';

interface EdgeDetailPanelProps extends PanelContext {
  edge: ProfileRelationEdge;
  selectPerson: SelectionActions['selectPerson'];
  onEdit: () => void;
}

/** Shows how two people know each other. */
export function EdgeDetailPanel({
  edge,
  selectPerson,
  onEdit,
  shownPeople,
  nameOf,
  readOnly,
  busy,
  edgesLoading,
  savingEdgeIds,
  onRemoveEdge,
}: EdgeDetailPanelProps) {
  const { t } = useTranslation();
  const { to, roles, reciprocal_roles, description, etag } = edge;
  const source = { id: edge.from_relation_id, name: nameOf(edge.from_relation_id) };
  // A target that isn't a relation has only a name, and no person whom `end` could select.
  const target =
    to.kind === 'relation'
      ? { id: to.relation_id, name: nameOf(to.relation_id) }
      : { id: '', name: to.person_name };
  // An edge without an `etag` is read-only.
  const isEditable = !readOnly && etag !== '';
  // `isHeld` stops both buttons during other work. `isSaving` concerns this edge alone: it shows
  // on the edit button and also disables deletion.
  const isHeld = busy || edgesLoading;
  const isSaving = savingEdgeIds.includes(edge.edge_id);

  // Gives `false` for an empty list of roles, which React doesn't render. The calls below swap the
  // names: `roles` has the target as its subject, `reciprocal_roles` the source.
  const sentence = (subject: string, object: string, said: typeof roles) =>
    said.length > 0 && (
      <p>{t('profilePeople.directionalRole', { subject, object, roles: roleLabels(t, said) })}</p>
    );
  // An end becomes a button only if its person is in `shownPeople`, because nobody else can be
  // selected in the graph. Otherwise the same content is plain text, without the person's type.
  const end = ({ id, name }: typeof source) => {
    const person = shownPeople.get(id);
    const content = (
      <>
        <span aria-hidden>
          <Avatar name={name} size={44} />
        </span>
        <b>{name}</b>
        {person && <span className="text-xs text-muted">{person.type}</span>}
      </>
    );
    if (!person) return <span className="vl-edge-end">{content}</span>;
    return (
      <button
        type="button"
        className="vl-edge-end"
        disabled={busy}
        onClick={() => selectPerson(id)}
      >
        {content}
      </button>
    );
  };

  return (
    <>
      <h3>{t('profile.relationEdges')}</h3>
      <div className="vl-edge-ends" role="group" aria-label={`${source.name} → ${target.name}`}>
        {end(source)}
        <ArrowRightIcon size={18} className="text-muted" />
        {end(target)}
      </div>
      <div className="grid gap-1">
        {sentence(target.name, source.name, roles)}
        {sentence(source.name, target.name, reciprocal_roles)}
        {description && <p className="whitespace-pre-line text-muted">{description}</p>}
      </div>
      {isEditable && (
        <div className="flex flex-wrap gap-2">
          <Button
            variant="secondary"
            size="sm"
            disabled={isHeld}
            loading={isSaving}
            onClick={onEdit}
          >
            <PencilIcon size={14} />
            {t('profile.editEdge')}
          </Button>
          <Button
            variant="secondary"
            size="sm"
            disabled={isHeld || isSaving}
            onClick={() => onRemoveEdge(edge)}
          >
            <Trash2Icon size={14} />
            {t('common.delete')}
          </Button>
        </div>
      )}
      <p className="text-xs text-muted">{t('profilePeople.edgeHint')}</p>
    </>
  );
}
