/*
 * Shows a style select, a text area and a save button on a settings card. The button reads neither
 * field and only raises a toast, so no preference is stored.
 */
import { SettingsCard } from '#features/settings/SettingsCard.tsx';
import { SettingsRow } from '#features/settings/SettingsRow.tsx';
import { Button } from '#ui/base/Button.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { MicIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { ChoiceField } from './ChoiceField.tsx';

/**
 * Labels by value. The order matters: 'smart' stands first and is thus the initial choice in
 * ChoiceField.
 */
const styles = { smart: '智能选择', concise: '简洁纪要', detailed: '详细纪要' };

export function RecordingPreview({ glass }: { glass: boolean }) {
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
