/*
 * Previews the import flow by keeping nothing but the name of the confirmed file and showing it
 * below the buttons. A toggle stands in for a running recording and disables the import button
 * while it is on.
 */
import { useState } from 'react';
import { RecordingImportButton } from '#features/recording/dock/RecordingImportButton.tsx';
import { Button } from '#ui/base/Button.tsx';

/** Shows how a user chooses and confirms a file for import. The file is not uploaded. */
export function RecordingImportDemo() {
  // Local to this demo: the parent passes no props, so the page's own recording switch does not
  // disable the import button.
  const [recording, setRecording] = useState(false);
  const [confirmed, setConfirmed] = useState('');
  return (
    <div id="recording-import" className="grid scroll-mt-6 content-start gap-2" lang="zh-CN">
      <h3 className="text-base font-semibold">导入录音</h3>
      <div className="flex flex-wrap items-center gap-2">
        <RecordingImportButton
          disabled={recording}
          onImport={async ({ name }) => {
            // Each confirmed import overwrites the name before it, so the text below shows the
            // latest file.
            setConfirmed(name);
            return true;
          }}
        />
        <Button
          variant="ghost"
          size="sm"
          aria-pressed={recording}
          className="aria-pressed:bg-accent-soft"
          onClick={() => setRecording(!recording)}
        >
          模拟录音中
        </Button>
      </div>
      <p className="text-xs text-muted">
        仅预览选择与确认，不上传文件。{confirmed && `已确认：${confirmed}`}
      </p>
    </div>
  );
}
