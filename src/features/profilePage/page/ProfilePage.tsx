/*
 * Renders the profile page and coordinates its tab, the questionnaire and sharing. `Profile` holds
 * the state that these share, and passes values and callbacks down to the activity tab. Sharing
 * first makes sure that the questionnaire status is known, then opens the poster, toggles a hint,
 * or leads to the tab that shows the error. All of this state belongs to one user and is discarded
 * when the user id changes.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { AnnouncementsBell } from '#features/announcements/AnnouncementsBell.tsx';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useUnmountSignal } from '#ui/base/useUnmountSignal.ts';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useOutsidePress } from '#ui/environment/useOutsidePress.ts';
import { Share2Icon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { PortraitHint } from './PortraitHint.tsx';
import { PortraitSheet } from './PortraitSheet.tsx';
import { ProfileActivityTab } from './ProfileActivityTab.tsx';
import { ProfileTabs } from './ProfileTabs.tsx';
import { useProfileData } from './useProfileData.ts';
import { type ProfileTab, useProfileTab } from './useProfileTab.ts';

/**
 * Returns whether the questionnaire for the persona is open, and a function that opens or closes it. It opens
 * automatically if the user hasn't completed it.
 */
function useColdStart(): [isOpen: boolean, setOpen: (open: boolean) => void] {
  const status = useProfileStore((store) => store.onboarding?.status);
  // An unknown status doesn't count as unfinished, so nothing opens before the data has arrived.
  const isUnfinished = status !== undefined && status !== 'completed';
  const [isOpen, setOpen] = useState(false);
  const [wasUnfinished, setWasUnfinished] = useState(false);
  // Reacts only to a change, during rendering, so that React renders again before showing the
  // closed state. If the user postpones the questionnaire, both values stay true and it remains
  // closed. Completing it resets `wasUnfinished` but leaves the closing to the caller.
  if (isUnfinished !== wasUnfinished) {
    setWasUnfinished(isUnfinished);
    if (isUnfinished) setOpen(true);
  }
  return [isOpen, setOpen];
}

function Placeholder() {
  const { t } = useTranslation();
  return (
    <output aria-busy aria-label={t('common.loading')} className="grid gap-6">
      <Skeleton className="h-9 w-72 max-w-full rounded-md" />
      {[0, 1, 2].map((card) => (
        <Skeleton key={card} className="h-40 rounded-lg" />
      ))}
    </output>
  );
}

function Profile() {
  const { t } = useTranslation();
  const { profile, onboarding, error, loadOnboarding } = useProfileStore();
  const reload = useProfileData();
  const [tab, selectTab] = useProfileTab();
  const [isColdStart, setColdStart] = useColdStart();
  /** What the user sees of sharing: the poster, or a hint that the questionnaire comes first. */
  const [sharing, setSharing] = useState<'poster' | 'hint'>();
  const [topic, setTopic] = useState<string>();
  // The props go on the share button as well as on the hint. A press on the button thus counts as
  // inside, and `share` can close the hint instead of opening it again.
  const aroundHint = useOutsidePress(sharing === 'hint', () => setSharing(undefined));
  const top = useRef<HTMLDivElement>(null);
  const hasSidebar = useTabletOrWider();

  // Holds the latest tab for code that continues after a request, where `tab` is still the value
  // of an earlier render.
  const chosenTab = useRef(tab);
  // Also covers tab changes that don't go through `chooseTab`, such as `selectTab` in
  // `beginQuestions`. The effect depends on `tab` alone, so other renders don't scroll the page.
  const showTop = useEffectEvent(() => {
    chosenTab.current = tab;
    void top.current?.closest('[data-scroll-region]')?.scrollTo(0, 0);
  });
  useEffect(() => showTop(), [tab]);

  /** Store the choice at once, because React may render the new tab later, and `share` needs the current tab. */
  function chooseTab(next: ProfileTab) {
    chosenTab.current = next;
    selectTab(next);
  }

  const lifeSignal = useUnmountSignal();
  async function share() {
    // Taken before the request, so that it belongs to the page as it was when the user pressed the
    // button.
    const signal = lifeSignal();
    // Requests the status only if the store has none. If that gives nothing either, `status` is
    // undefined and the last branch below applies.
    const { status } = onboarding ?? (await loadOnboarding()) ?? {};
    // The user has left the page or chosen another tab during the request.
    if (signal.aborted || chosenTab.current !== tab) return;
    // Only a completed questionnaire opens the poster. With any other known status, a first press
    // shows the hint and a second one hides it.
    if (status === 'completed') setSharing('poster');
    else if (status) setSharing(sharing === 'hint' ? undefined : 'hint');
    // The questionnaire couldn't be loaded. Open the tab that shows the error and lets the user try again.
    else selectTab('activity');
  }
  function beginQuestions() {
    setSharing(undefined);
    // The questionnaire is rendered inside the activity tab, so opening it from another tab would
    // show nothing.
    selectTab('activity');
    // The status may have become completed while the hint was visible, and then the tab shows the
    // persona instead.
    if (onboarding?.status !== 'completed') setColdStart(true);
  }

  return (
    <PersonToneProvider names={profile?.relations.map(({ person_name }) => person_name) ?? []}>
      <PageFrame>
        <PageHeader
          title={t('nav.profile')}
          actions={
            <>
              {!hasSidebar && <AnnouncementsBell />}
              <span {...aroundHint}>
                <Button
                  variant="ghost"
                  size="icon-sm"
                  aria-label={t('profileShare.open')}
                  disabled={!profile}
                  onClick={() => void share()}
                >
                  <Share2Icon size={17} />
                </Button>
              </span>
            </>
          }
        />
        <div ref={top} className="contents">
          {sharing === 'hint' && (
            <div {...aroundHint}>
              <PortraitHint onBegin={beginQuestions} />
            </div>
          )}
          <LoadedView loaded={{ value: profile, error, reload }} placeholder={<Placeholder />}>
            {() => (
              <ProfileTabs tab={tab} onTab={chooseTab}>
                <ProfileActivityTab
                  isColdStart={isColdStart}
                  onColdStart={setColdStart}
                  onShare={() => setSharing('poster')}
                  sharing={sharing === 'poster'}
                  topic={topic}
                  onTopic={setTopic}
                />
              </ProfileTabs>
            )}
          </LoadedView>
        </div>
        <PortraitSheet open={sharing === 'poster'} onClose={() => setSharing(undefined)} />
      </PageFrame>
    </PersonToneProvider>
  );
}

/** Resets the page when another user signs in. */
export default function ProfilePage() {
  // Undefined without a user, so signing out resets the page as well.
  const userId = useAuthStore((store) => store.user?.id);
  // A new key makes React mount a new `Profile`, which clears the topic, the hint and the poster.
  // It also aborts the signal that a pending `share` checks.
  return <Profile key={userId} />;
}
