/*
 * Puts the settings panes into one panel and switches both the section and the card material. The
 * material comes from DemoCardsContext, the section from local state, and each pane receives the
 * same glass flag. All panes stay mounted and the others are merely hidden, so a toggled switch or
 * a new nickname survives a change of section. On narrow screens the same state also decides
 * between the list and the chosen section.
 */
import { useContext, useState } from 'react';
import type { SettingsSectionId } from '#features/settings/sectionIcons.ts';
import { SettingsCard } from '#features/settings/SettingsCard.tsx';
import { SettingsRow } from '#features/settings/SettingsRow.tsx';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { Switch } from '#ui/base/Switch.tsx';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { LaptopIcon, MicIcon } from '#ui/icons/icons.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { DemoCardMaterialTabs, DemoCardsContext } from '../DemoCardMaterialTabs.tsx';
import { AccountPreview } from './AccountPreview.tsx';
import { AppearancePreview } from './AppearancePreview.tsx';
import { ChoiceField } from './ChoiceField.tsx';
import { SettingsPanel } from './SettingsPanel.tsx';

/**
 * The links open in a new tab, so following one leaves the state of the preview in place.
 */
const links = [
  { path: appRoutes.info, label: '了解 Vorlane' },
  { path: appRoutes.download, label: '下载客户端' },
];

/**
 * A plain view without hooks; the glass flag is the only thing that changes it.
 */
const AboutPreview = ({ glass }: { glass: boolean }) => (
  <SettingsCard glass={glass}>
    <div className="grid gap-3 p-4">
      <h3>
        <BrandLockup />
      </h3>
      <p>
        记录当下，连接想法。
        <br />
        录音、转写与纪要，在一处自然发生。
      </p>
      <div className="flex flex-wrap gap-2">
        {links.map(({ path, label }) => (
          <Button key={path} variant="secondary" size="sm" asChild>
            <a href={path} target="_blank" rel="noreferrer">
              {label}
            </a>
          </Button>
        ))}
      </div>
    </div>
  </SettingsCard>
);

function DevicesPreview({ glass }: { glass: boolean }) {
  // Drives both the switch and the status text of the device row, so the two can't disagree. The
  // pane is hidden rather than unmounted, which keeps the value while another section is shown.
  const [reminded, setReminded] = useState(true);
  return (
    <SettingsCard glass={glass}>
      <h3 className="px-4 py-3 font-semibold">日程提醒</h3>
      <SettingsRow
        label="接收日程提醒"
        action={<Switch aria-label="接收日程提醒" checked={reminded} onChange={setReminded} />}
      />
      <SettingsRow
        icon={LaptopIcon}
        label="这台电脑"
        value="浏览器 · 当前演示设备"
        action={
          <span className="text-xs text-muted">{reminded ? '提醒已开启' : '提醒已关闭'}</span>
        }
      />
    </SettingsCard>
  );
}

/**
 * The first entry is what ChoiceField selects initially.
 */
const styles = { smart: '智能选择', concise: '简洁纪要', detailed: '详细纪要' };

/**
 * The select and the text area aren't read here. The button only shows a toast, whatever was
 * entered.
 */
function RecordingPreview({ glass }: { glass: boolean }) {
  const showToast = useToast();
  return (
    <SettingsCard glass={glass}>
      <h3 className="px-4 py-3 font-semibold">录音与识别</h3>
      <SettingsRow
        icon={MicIcon}
        label="默认纪要风格"
        action={<ChoiceField label="默认纪要风格" choices={styles} />}
      />
      <div className="grid justify-items-start gap-3 p-4">
        <TextArea label="识别热词" rows={4} placeholder="添加人名、公司名或专业术语，每行一个" />
        <Button size="sm" onClick={() => showToast('演示偏好已保存', 'success')}>
          保存偏好
        </Button>
      </div>
    </SettingsCard>
  );
}

/**
 * Panes by section id. SettingsPanel draws its list from settingsSections and not from these keys,
 * so a section without an entry here would show its heading above an empty body.
 */
const panes = {
  account: AccountPreview,
  appearance: AppearancePreview,
  recording: RecordingPreview,
  devices: DevicesPreview,
  about: AboutPreview,
};

/** Shows the settings with sample data, on solid or on glass cards. */
export function SettingsGlassPreview() {
  const { material } = useContext(DemoCardsContext);
  // Undefined means that no section has been chosen, which is not the same as choosing 'account':
  // narrow screens then show the list instead of a section. The back button returns to this state.
  const [chosen, setChosen] = useState<SettingsSectionId>();
  // Wide screens show a section beside the list from the start, so 'account' fills in while
  // nothing is chosen. Someone who opens 'about' and then goes back has 'account' as the section
  // again.
  const section = chosen ?? 'account';
  // Goes to the navigation as well as to the panes, so both change material together.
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
      {/* Narrow screens show either the list of sections or the chosen section. */}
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
