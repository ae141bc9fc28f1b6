/*
 * Turns a table of sample toasts into buttons, each of which shows its toast when clicked. The
 * table holds all the differences, so a new example needs just one more entry.
 */
import { Button } from '#ui/base/Button.tsx';
import { useToast, type ToastKind, type ToastOptions } from '#ui/toast/useToast.ts';
import { demoRetry } from './demoRetry.ts';
import { StateExample, StateGroup } from './StateExample.tsx';

/**
 * Labels also serve as React keys and must be unique. Entries without `options` pass `undefined`
 * to `showToast`. The first action has an empty handler, while the last one runs `demoRetry`.
 */
const toasts: { label: string; kind: ToastKind; text: string; options?: ToastOptions }[] = [
  {
    label: '持续提醒 + 恢复',
    kind: 'warning',
    text: '共享已中断，系统声音未录入',
    options: { persistent: true, action: { label: '恢复共享', onClick: () => {} } },
  },
  { label: '成功', kind: 'success', text: '已保存' },
  { label: '信息', kind: 'info', text: '已复制链接' },
  { label: '提醒', kind: 'warning', text: '录音较长，上传可能需要一点时间' },
  {
    label: '失败 + 重试',
    kind: 'error',
    text: '对话构成加载失败',
    options: { action: { label: '重试', onClick: demoRetry } },
  },
];

export function ToastStates() {
  // Called once for the group; the buttons share the function and differ only in the arguments
  // they pass.
  const showToast = useToast();
  return (
    <StateGroup title="轻提示" hint="结果反馈与可重试的失败都走轻提示，不弹对话框。">
      <StateExample label="Toast" where="保存、复制、删除、加载失败">
        <div className="flex flex-wrap justify-center gap-2">
          {toasts.map(({ label, kind, text, options }) => (
            <Button
              key={label}
              size="sm"
              variant="secondary"
              onClick={() => showToast(text, kind, options)}
            >
              {label}
            </Button>
          ))}
        </div>
      </StateExample>
    </StateGroup>
  );
}
