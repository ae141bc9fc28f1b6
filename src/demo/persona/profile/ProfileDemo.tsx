/*
 * Assembles the profile page from sample sections under four tabs. The mode decides which data a
 * section gets, and the persona decides whether there is a card to show and something to share.
 * The tab, the to-dos and the share sheet are local state that is set up on mount, so a parent
 * that wants a fresh page has to change the key. A flow passed by the parent takes over the
 * overview panel only; the header and the other tabs stay in place. Extra buttons are rendered
 * through a portal into an element that the parent owns.
 */
import { type ReactNode, useState } from 'react';
import { createPortal } from 'react-dom';
import { PersonaPreviewEntry } from '#features/profilePage/coldStart/PersonaPreviewEntry.tsx';
import { ProfileInsightsStack } from '#features/profilePage/insights/ProfileInsightsStack.tsx';
import { ProfileTabStrip } from '#features/profilePage/page/ProfileTabStrip.tsx';
import { StickyProfileTabsBar } from '#features/profilePage/page/StickyProfileTabsBar.tsx';
import { Button } from '#ui/base/Button.tsx';
import { Tabs } from '#ui/base/Tabs.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { TargetIcon } from '#ui/icons/icons.ts';
import { sampleSignup, useDemoSignupStore } from '../../onboarding/signupStore.ts';
import { DemoPersonaCard } from '../coldStart/DemoPersonaCard.tsx';
import type { ColdStartPersona } from '../coldStart/persona.ts';
import { PersonaEntryCard } from '../coldStart/PersonaEntryCard.tsx';
import { DemoAnimalWheel } from '../DemoAnimalWheel.tsx';
import { demoPeople, demoRelations } from '../people/demoPeople.ts';
import { DemoPeopleSection } from '../people/DemoPeopleSection.tsx';
import { ActionsDemo } from './ActionsDemo.tsx';
import { CompositionDemo } from './CompositionDemo.tsx';
import { DemoAttentionSection, type ProfileDemoMode } from './DemoAttentionSection.tsx';
import { DemoPersonaShare } from './DemoPersonaShare.tsx';
import { coldGoals, coldTodos, demoGoals, demoTodos } from './goalsAndTodos.ts';
import { InsightsDemo } from './InsightsDemo.tsx';
import { ShareButton } from './ShareButton.tsx';

/**
 * The order matters beyond display: the slide direction is worked out from the positions in this
 * list.
 */
const profileDemoTabs = [
  { value: 'overview', label: '总览' },
  { value: 'actions', label: '行动' },
  { value: 'people', label: '人物' },
  { value: 'insights', label: '洞察' },
] as const;

type DemoTab = (typeof profileDemoTabs)[number]['value'];

const placeOf = (tab: DemoTab) => profileDemoTabs.findIndex(({ value }) => value === tab);

/** A button that only the demo needs. */
interface DemoAction {
  /**
   * Also used as the React key, so labels within one list must be unique.
   */
  label: string;
  act: () => void;
}

interface ProfileDemoProps {
  /** Whether the sample user has all data (`ready`), only a new persona (`cold`), or no persona (`skipped`). */
  mode: ProfileDemoMode;
  persona?: ColdStartPersona;
  /** Opens the questions for a persona. */
  onStart?: () => void;
  /**
   * Its presence changes the overview: without a persona, the page then shows only the invitation
   * card instead of the preview sections.
   */
  onLater?: () => void;
  /** Shown instead of the overview, for example the questions for a persona. */
  flow?: ReactNode;
  demoActions?: readonly DemoAction[];
  /** The element outside the profile page that contains the buttons for `demoActions`. */
  demoBar?: HTMLElement | null;
}

/**
 * Picks the name to greet and share with. The checks use a logical or, so an empty nickname falls
 * back just like a missing one. In the mode ready, the sample name is used even if the visitor has
 * signed up with another, because the rest of the data belongs to the sample user too.
 */
function useDisplayName(mode: ProfileDemoMode, persona?: ColdStartPersona): string {
  // Read before the mode is checked, so that the hook runs on every render.
  const signup = useDemoSignupStore((store) => store.signup) ?? sampleSignup;
  if (mode === 'skipped') return signup.nickname || sampleSignup.nickname;
  if (mode === 'cold') return persona?.profile.nickname || '朋友';
  return sampleSignup.nickname;
}

/** Shows the profile page with sample data. Changes are lost when the visitor selects another state of the page. */
export function ProfileDemo({
  mode,
  persona,
  onStart = () => {},
  onLater,
  flow,
  demoActions = [],
  demoBar,
}: ProfileDemoProps) {
  const name = useDisplayName(mode, persona);
  // The tab and the slide direction are one state, so a render cannot combine a new tab with the
  // direction of the previous move. There is no direction until the first change, and data-slide
  // is left out until then.
  const [{ tab, slide }, setTab] = useState<{ tab: DemoTab; slide?: 'backward' | 'forward' }>({
    tab: 'overview',
  });
  const [isSharing, setSharing] = useState(false);
  const isCold = mode === 'cold';
  // Kept here and not in the actions section, because that panel is the one without keepMounted,
  // and completed items should survive a change of tab. The initializer runs only on mount, so a
  // different persona does not replace the list unless the parent also changes the key.
  const [todos, setTodos] = useState(() => (isCold && persona ? coldTodos(persona) : demoTodos));

  // Compares the positions of the old and the new tab. Going from people (2) to actions (1) slides
  // backward, and going from people to insights (3) slides forward. Choosing the current tab
  // changes nothing, so the last direction stays.
  function show(next: DemoTab): void {
    if (next !== tab)
      setTab({ tab: next, slide: placeOf(next) < placeOf(tab) ? 'backward' : 'forward' });
  }
  /** Runs an action that may open `flow`, which is shown in the overview. */
  function runInOverview(act: () => void): void {
    show('overview');
    act();
  }

  // The order of the checks sets the priority: an open flow hides everything else, then comes the
  // invitation, then the sections.
  function overview(): ReactNode {
    // The parent passes false while no questions are open, which falls through to the normal
    // overview.
    if (flow) return flow;
    if (!persona && onLater)
      return <PersonaEntryCard name={name} onStart={onStart} onLater={onLater} />;
    // Without a persona, the preview entry with the animal wheel takes the place of the persona
    // card. The composition has data only in the mode ready, so a cold user sees a persona above
    // an empty composition.
    return (
      <>
        {persona ? (
          <DemoPersonaCard persona={persona} name={name} />
        ) : (
          <PersonaPreviewEntry onStart={onStart} wheel={<DemoAnimalWheel />} />
        )}
        <CompositionDemo isEmpty={mode !== 'ready'} />
        <DemoAttentionSection mode={mode} persona={persona} />
      </>
    );
  }

  // The portal waits for both an element and at least one action, because the parent's element is
  // null on its first render. ShareButton gets a share handler only if there is a persona, and
  // otherwise leads to the questions. The sheet is mounted under the same condition, so it can
  // rely on a persona.
  return (
    <div className="grid grid-cols-1 gap-6">
      {demoBar &&
        demoActions.length > 0 &&
        createPortal(
          <fieldset aria-label="演示工具" className="flex flex-wrap items-center gap-2">
            <span className="text-xs text-muted">本轮方案外</span>
            {demoActions.map(({ label, act }) => (
              <Button key={label} variant="secondary" size="sm" onClick={() => runInOverview(act)}>
                {label}
              </Button>
            ))}
          </fieldset>,
          demoBar,
        )}
      <header className="flex items-center justify-between gap-3">
        <h2 className="text-2xl font-semibold">画像</h2>
        <ShareButton
          onShare={persona && (() => setSharing(true))}
          onBegin={() => runInOverview(onStart)}
        />
      </header>
      <Tabs.Root
        value={tab}
        onValueChange={(chosen) => show(chosen as DemoTab)}
        data-slide={slide}
        className="flex flex-col gap-(--vl-ui2-section-gap)"
      >
        <StickyProfileTabsBar>
          <ProfileTabStrip
            label="画像分区"
            tabs={profileDemoTabs}
            active={tab}
            indicatorId="profile-demo-tab-indicator"
          />
        </StickyProfileTabsBar>
        <Tabs.Content value="overview" keepMounted className="vl-profile-panel">
          {overview()}
        </Tabs.Content>
        <Tabs.Content value="actions" className="vl-profile-panel">
          {mode === 'skipped' ? (
            <EmptyState
              icon={TargetIcon}
              title="目标还没设定"
              hint="生成画像时会一起定下你的目标和第一步，也可以随时手动新建"
            />
          ) : (
            <ActionsDemo
              isCold={isCold}
              goals={isCold && persona ? coldGoals(persona) : demoGoals}
              todos={todos}
              onTodos={setTodos}
            />
          )}
        </Tabs.Content>
        <Tabs.Content value="people" keepMounted className="vl-profile-panel">
          {mode === 'ready' ? (
            <DemoPeopleSection
              people={demoPeople}
              edges={demoRelations}
              userName={name}
              defaultSelected={demoPeople[0]!.id}
            />
          ) : (
            <DemoPeopleSection people={[]} edges={[]} userName={name} />
          )}
        </Tabs.Content>
        <Tabs.Content value="insights" keepMounted className="vl-profile-panel">
          {mode === 'ready' ? (
            <InsightsDemo />
          ) : (
            <ProfileInsightsStack
              recallState="empty"
              cards={[]}
              recentLoading={false}
              status="empty"
            />
          )}
        </Tabs.Content>
      </Tabs.Root>
      {persona && (
        <DemoPersonaShare
          open={isSharing}
          onClose={() => setSharing(false)}
          persona={persona}
          cold={isCold}
          name={name}
        />
      )}
    </div>
  );
}
