import { useContext, useState } from 'react';
import type { SettingsSectionId } from '#features/settings/sectionIcons.ts';
import { SettingsPanel } from './SettingsPanel.tsx';
import { BackButton } from '#ui/page/BackButton.tsx';
import { DemoCardMaterialTabs, DemoCardsContext } from '../DemoCardMaterialTabs.tsx';
import { AboutPreview } from './AboutPreview.tsx';
import { AccountPreview } from './AccountPreview.tsx';
import { AppearancePreview } from './AppearancePreview.tsx';
import { DevicesPreview } from './DevicesPreview.tsx';
import { RecordingPreview } from './RecordingPreview.tsx';

const panes = {
  account: AccountPreview,
  appearance: AppearancePreview,
  recording: RecordingPreview,
  devices: DevicesPreview,
  about: AboutPreview,
};

/** The settings on sample data, in solid or glass cards. */
export function SettingsGlassPreview() {
  const { material } = useContext(DemoCardsContext);
  const [chosen, setChosen] = useState<SettingsSectionId>();
  const section = chosen ?? 'account';
  const glass = material === 'glass';
  return (
    <div lang="zh-CN" className="grid min-w-0 gap-5">
      <header className="flex flex-wrap items-center gap-3">
        <h3 className="font-semibold">设置 · 玻璃态预览</h3>
        <span className="rounded-full bg-surface px-2 py-0.5 text-xs text-muted">交互预览</span>
        <DemoCardMaterialTabs className="ml-auto w-72 max-w-full" />
      </header>
      <div className="flex items-center gap-2">
        {chosen && (
          <BackButton label="返回设置" className="lg:hidden" onClick={() => setChosen(undefined)} />
        )}
        <b className="text-xl">设置</b>
      </div>
      {/* Where there is room for one column, the list of sections comes first. */}
      <div
        data-home={chosen ? undefined : ''}
        className="max-lg:data-home:[&_section]:hidden max-lg:not-data-home:[&_nav]:hidden"
      >
        <SettingsPanel section={section} onSectionChange={setChosen} glassNav={glass}>
          {Object.entries(panes).map(([id, Pane]) => (
            <div key={id} hidden={id !== section}>
              <Pane glass={glass} />
            </div>
          ))}
        </SettingsPanel>
      </div>
      <p className="text-xs text-faint">DEMO · 账户操作仅作演示；外观切换沿用设备偏好</p>
    </div>
  );
}
