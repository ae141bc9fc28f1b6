/*
 * Shows a reminder switch and a device row that both read one local flag, so toggling the switch
 * changes the row's text as well. The flag starts as true and is lost when the component unmounts.
 */
import { useState } from 'react';
import { SettingsCard } from '#features/settings/SettingsCard.tsx';
import { SettingsRow } from '#features/settings/SettingsRow.tsx';
import { Switch } from '#ui/base/Switch.tsx';
import { LaptopIcon } from '#ui/icons/icons.ts';

export function DevicesPreview({ glass }: { glass: boolean }) {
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
