import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { AnnouncementsBell } from '#features/announcements/AnnouncementsBell.tsx';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { recordProfileAction } from '#transport/telemetry/behaviorAnalytics.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useUnmountSignal } from '#ui/base/useUnmountSignal.ts';
import { isDialogOpen } from '#ui/environment/isDialogOpen.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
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
import { useColdStart } from './useColdStart.ts';
import { type ProfileTab, useProfileTab } from './useProfileTab.ts';

const Placeholder = () => (
  <div className="grid gap-6">
    <Skeleton className="h-9 w-72 max-w-full rounded-md" />
    {[0, 1, 2].map((card) => (
      <Skeleton key={card} className="h-40 rounded-lg" />
    ))}
  </div>
);

function Profile() {
  const { t, language } = useTranslation();
  const { profile, onboarding, error, loadProfile, loadOnboarding } = useProfileStore();
  const [tab, selectTab] = useProfileTab();
  const [isColdStart, setColdStart] = useColdStart();
  const [isSharing, setSharing] = useState(false);
  const [isHinting, setHinting] = useState(false);
  const [topic, setTopic] = useState<string>();
  const aroundHint = useOutsidePress(isHinting, () => setHinting(false));
  const top = useRef<HTMLDivElement>(null);
  const hasSidebar = useTabletOrWider();

  /** After an error, the store loads the profile again only with `force`. */
  const reload = async () => {
    await Promise.all([loadProfile({ force: true }), loadOnboarding()]);
  };
  // The service writes the profile in the language of the request, so load it again when the language changes.
  useEffect(() => {
    void loadOnboarding();
    void loadProfile();
  }, [loadOnboarding, loadProfile, language]);
  // Load the todos before the user opens their tab.
  useEffect(() => {
    const { loadTodos } = usePersonalizationStore.getState();
    void loadTodos({ status: 'pending' });
    void loadTodos({ status: 'completed' });
  }, []);
  // A refresh could disturb the user in an open dialog.
  useRevalidation(reload, {
    canRefresh: () => !isDialogOpen(),
  });
  const isKnown = profile !== undefined;
  useEffect(() => {
    if (isKnown) recordProfileAction('viewed');
  }, [isKnown]);
  const chosenTab = useRef(tab);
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
    const signal = lifeSignal();
    const { status } = onboarding ?? (await loadOnboarding()) ?? {};
    // The user has left the page or chosen another tab during the request.
    if (signal.aborted || chosenTab.current !== tab) return;
    if (status === 'completed') setSharing(true);
    else if (status) setHinting(!isHinting);
    // The questionnaire couldn't be loaded. Open the tab that shows the error and lets the user try again.
    else selectTab('activity');
  }
  function beginQuestions() {
    setHinting(false);
    selectTab('activity');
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
                  disabled={!isKnown}
                  onClick={() => void share()}
                >
                  <Share2Icon size={17} />
                </Button>
              </span>
            </>
          }
        />
        <div ref={top} className="contents">
          {isHinting && (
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
                  onShare={() => setSharing(true)}
                  sharing={isSharing}
                  topic={topic}
                  onTopic={setTopic}
                />
              </ProfileTabs>
            )}
          </LoadedView>
        </div>
        <PortraitSheet open={isSharing} onClose={() => setSharing(false)} />
      </PageFrame>
    </PersonToneProvider>
  );
}

/** Resets the page when another user signs in. */
export default function ProfilePage() {
  const userId = useAuthStore((store) => store.user?.id);
  return <Profile key={userId} />;
}
