/*
 * Builds a small settings page inside the demo, with shell, frame, header and section nested as on
 * a full page. The cards read their material from a context, so a change of material reaches them
 * without passing through the page components between. Each switch gets its value from its own
 * `Interactive`, starts switched off and stores nothing outside the page.
 */
import { useContext, type ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { Switch } from '#ui/base/Switch.tsx';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { SettingsIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { DemoCardsContext } from './DemoCardMaterialTabs.tsx';
import { DemoSection } from './DemoSection.tsx';
import { SettingsGlassPreview } from './settings/SettingsGlassPreview.tsx';
import { Interactive, Specimens } from './Specimens.tsx';

/**
 * Both branches share one layout string, so the spacing is the same for either material. They
 * return different element types, however, so React mounts the children anew when the material
 * changes, and a switch that was on starts again at off.
 */
function SettingCard({ children }: { children: ReactNode }) {
  const { material } = useContext(DemoCardsContext);
  const look = 'flex items-center justify-between gap-4 p-4';
  // Any material other than 'solid' falls through to glass. The rounded corners are added by hand
  // only there.
  if (material === 'solid') return <div className={`vl-card ${look}`}>{children}</div>;
  return <GlassSurface className={`rounded-lg ${look}`}>{children}</GlassSurface>;
}

export function SettingsSection() {
  const { t } = useTranslation();
  // The meta text "2" is fixed and matches the two keys in the loop below, so change both
  // together. Each key yields the visible text of a card and also the `aria-label` of its switch,
  // because that text is not tied to the switch as a label. The last link opens in a new tab,
  // which keeps the state of the demo page.
  return (
    <DemoSection id="settings" hint="同一个页面框架，实底与玻璃两种卡片。">
      <SettingsGlassPreview />
      <Specimens name="PublicPageShell, PageFrame, PageHeader, PageSection">
        <div className="w-full min-w-0 overflow-hidden rounded-lg border border-line">
          <PublicPageShell embedded>
            <PageFrame width="read">
              <PageHeader
                leading={<SettingsIcon size={20} />}
                title={t('ui2.appearance')}
                description={t('ui2.sectionHint')}
                breadcrumb={[{ label: t('ui2.shell.workspace.personalSettings'), to: '#settings' }]}
                actions={<Button size="sm">{t('common.save')}</Button>}
              />
              <PageSection
                title={t('ui2.displayMode')}
                meta="2"
                action={
                  <Button size="sm" variant="ghost">
                    {t('common.viewAll')}
                  </Button>
                }
              >
                {(['skin.appearance_dark', 'skin.appearance_system'] as const).map((key) => (
                  <SettingCard key={key}>
                    {t(key)}
                    <Interactive initial={false}>
                      {(checked, onChange) => (
                        <Switch {...{ checked, onChange }} aria-label={t(key)} />
                      )}
                    </Interactive>
                  </SettingCard>
                ))}
              </PageSection>
            </PageFrame>
          </PublicPageShell>
        </div>
      </Specimens>
      <Specimens name="RouteErrorPage">
        <Button asChild variant="secondary">
          <a href="/demo/nowhere" target="_blank" rel="noreferrer">
            /demo/nowhere
          </a>
        </Button>
      </Specimens>
    </DemoSection>
  );
}
