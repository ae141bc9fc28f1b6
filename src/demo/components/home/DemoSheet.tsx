import { Button } from '#ui/base/Button.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useToast } from '#ui/toast/useToast.ts';

export type DemoSource = 'microphone' | 'mixed';

export const sourceLabels: Record<DemoSource, string> = {
  microphone: '麦克风',
  mixed: '麦克风与系统',
};
const sources = (['microphone', 'mixed'] as const).map((value) => ({
  value,
  label: sourceLabels[value],
}));

export const settingsTitle = '录音设置';

interface DemoSheetProps {
  /** The title of the sheet. An empty string closes the sheet. */
  title: string;
  /** The initial text of the field. */
  text: string;
  source: DemoSource;
  onSource: (source: DemoSource) => void;
  onClose: () => void;
}

/** Shows a sample sheet, in place of all the sheets that the real home page can open. */
export function DemoSheet({ title, text, source, onSource, onClose }: DemoSheetProps) {
  const showToast = useToast();
  function finish() {
    onClose();
    showToast('演示操作已完成', 'success');
  }
  return (
    <FloatingSheet open={title !== ''} title={title} onClose={onClose}>
      <div className="grid gap-4" lang="zh-CN">
        {title === settingsTitle ? (
          <SegmentedTabs label="录音来源" value={source} onChange={onSource} tabs={sources} />
        ) : (
          <TextArea
            key={title}
            rows={4}
            label="记录内容"
            placeholder="写下此刻的想法…"
            defaultValue={text}
          />
        )}
        <Button onClick={finish}>完成演示</Button>
      </div>
    </FloatingSheet>
  );
}
