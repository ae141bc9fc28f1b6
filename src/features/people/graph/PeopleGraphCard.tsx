import { type KeyboardEvent, type ReactNode, useEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { PlusIcon, XIcon } from '#ui/icons/icons.ts';
import type { GraphEdge, GraphPerson } from './graphPerson.ts';
import { PeopleGraph } from './PeopleGraph.tsx';
import { PeopleOverviewPanel } from './PeopleOverviewPanel.tsx';
import { PeopleTable } from './PeopleTable.tsx';
import { PeopleTools, type PeopleView } from './PeopleTools.tsx';
import { SelfPanel } from './SelfPanel.tsx';
import { type SelectionActions, useGraphSelection } from './useGraphSelection.ts';
import { usePeopleFilter } from './usePeopleFilter.ts';
import './people.css';

interface PeopleGraphCardProps {
  people: readonly GraphPerson[];
  edges: readonly GraphEdge[];
  userName: string;
  /** Whether there are more people that haven't been loaded. */
  hasMore?: boolean;
  /** Id of the person who is selected at first. */
  defaultSelected?: string;
  onAdd?: () => void;
  renderPerson: (person: GraphPerson, actions: SelectionActions) => ReactNode;
  renderEdge: (edge: GraphEdge, selectPerson: SelectionActions['selectPerson']) => ReactNode;
  /** Animates the graph after the user has opened or left the sample people. */
  transition?: 'enter' | 'leave';
  /** Shows sample people. Set only if the user has no people yet. */
  onPreview?: () => void;
  onExitPreview?: () => void;
  busy?: boolean;
  /** Set while the edges are loading. */
  loading?: boolean;
  onSelectionChange?: () => void;
  /** Called when the user begins a search. */
  onSearch?: () => void;
}

/** Shows the user's people as a graph or a list, and a panel with details of the selected person or edge. */
export function PeopleGraphCard({
  people,
  edges,
  userName,
  hasMore = false,
  defaultSelected,
  onAdd,
  renderPerson,
  renderEdge,
  transition,
  onPreview,
  onExitPreview,
  busy = false,
  loading = false,
  onSelectionChange,
  onSearch,
}: PeopleGraphCardProps) {
  const { t } = useTranslation();
  const { selection, person, edge, actions, clear, toggle } = useGraphSelection({
    people,
    edges,
    defaultSelected,
    busy,
    onSelectionChange,
  });
  const filter = usePeopleFilter(people, onSearch);
  const [view, setView] = useState<PeopleView>('graph');
  /** False in the first frame, in which the people are invisible. They then appear with an animation. */
  const [revealed, setRevealed] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => setRevealed(true));
    return () => cancelAnimationFrame(frame);
  }, []);

  const total = `${people.length + 1}${hasMore ? '+' : ''}`;
  const isEmpty = people.length === 0;
  // While more people are being loaded, one of them may still match.
  const noMatch = t(hasMore && loading ? 'common.loading' : 'profilePeople.noMatch');

  function clearByEscape(event: KeyboardEvent<HTMLElement>): void {
    // React also calls this handler for keys that are pressed in a dialog of this card. Dialogs handle Escape
    // themselves.
    const isOwn = event.currentTarget.contains(event.target as Node);
    if (event.key !== 'Escape' || !isOwn || !selection) return;
    event.stopPropagation();
    clear();
  }

  function panel(): ReactNode {
    if (isEmpty || selection?.kind === 'me')
      return <SelfPanel userName={userName} empty={isEmpty} onPreview={onPreview} />;
    if (person) return renderPerson(person, actions);
    if (edge) return renderEdge(edge, actions.selectPerson);
    return (
      <>
        <PeopleOverviewPanel
          people={people}
          total={total}
          hasMore={hasMore}
          onSelect={actions.selectPerson}
        />
        {view === 'graph' && <p className="text-xs text-muted">{t('profilePeople.graphHint')}</p>}
      </>
    );
  }

  return (
    <PersonToneProvider names={people.map(({ name }) => name)}>
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- Escape works wherever the focus is in it */}
      <section
        className="vl-people"
        aria-labelledby="people-title"
        data-transition={transition}
        onKeyDown={clearByEscape}
      >
        {onExitPreview && <SampleNotice onExit={onExitPreview} />}
        <header className="vl-people__head">
          <h2 id="people-title">{t('profile.relationsTitle')}</h2>
          {loading && (
            <output className="text-muted" aria-label={t('common.loading')}>
              <Spinner size={16} />
            </output>
          )}
          {!isEmpty && (
            <PeopleTools
              counts={filter.counts}
              total={total}
              hasMore={hasMore}
              type={filter.type}
              onType={filter.setType}
              query={filter.query}
              onQuery={filter.search}
              view={view}
              onView={setView}
            />
          )}
          {onAdd && (
            <Button variant="secondary" size="sm" disabled={busy} onClick={onAdd}>
              <PlusIcon size={14} />
              {t('common.add')}
            </Button>
          )}
        </header>
        <div className="vl-people__body">
          <div className="relative grid min-w-0 grid-cols-1 content-start gap-4">
            {filter.query && (
              <ClearSearchButton query={filter.query} onClear={() => filter.search('')} />
            )}
            {view === 'list' && !isEmpty ? (
              <PeopleTable
                people={filter.matches}
                noMatch={noMatch}
                selectedId={person?.id}
                onSelect={(id) => toggle({ kind: 'person', id })}
                busy={busy}
              />
            ) : (
              <>
                <PeopleGraph
                  people={people}
                  edges={edges}
                  userName={userName}
                  visibleIds={filter.matchingIds}
                  type={filter.type}
                  selection={selection}
                  revealed={revealed}
                  onToggle={toggle}
                  onClear={clear}
                />
                <GraphHint isEmpty={isEmpty} noMatch={filter.matches.length === 0 && noMatch} />
              </>
            )}
          </div>
          <div className="vl-people__panel" aria-live="polite">
            {panel()}
          </div>
        </div>
      </section>
    </PersonToneProvider>
  );
}

/** Explains that the people are invented, and lets the user hide them. */
function SampleNotice({ onExit }: { onExit: () => void }) {
  const { t } = useTranslation();
  return (
    <output className="vl-people__sample">
      <span>
        <b>{t('profilePeople.sample')}</b> {t('profilePeople.sampleHint')}
      </span>
      <Button variant="secondary" size="sm" onClick={onExit}>
        {t('profilePeople.exitPreview')}
      </Button>
    </output>
  );
}

/** Shows the search text above the graph, because the search field may be closed. */
function ClearSearchButton({ query, onClear }: { query: string; onClear: () => void }) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      className="vl-people__query"
      aria-label={t('common.labelled', { label: t('timeline.clearSearch'), value: query })}
      onClick={onClear}
    >
      <span>{query}</span>
      <XIcon size={12} />
    </button>
  );
}

/** Explains the lines of the graph, or why no people are shown. */
function GraphHint({ isEmpty, noMatch }: { isEmpty: boolean; noMatch: string | false }) {
  const { t } = useTranslation();
  if (isEmpty) return <p className="vl-people__hint">{t('profilePeople.emptyHint')}</p>;
  if (noMatch) return <p className="vl-people__hint">{noMatch}</p>;
  return (
    <ul className="vl-people__hint">
      <li data-line="spoke">{t('profilePeople.myLinks')}</li>
      <li data-line="edge">{t('profilePeople.peerLinks')}</li>
    </ul>
  );
}
