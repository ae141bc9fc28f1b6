/*
 * Renders a catalogue of recording and microphone controls, each frozen in a state chosen by its
 * props. Sample levels, a sample microphone and a handler that does nothing are shared by the
 * blocks, so no recorder is needed behind them. The exported component holds state for the source
 * picker alone: whether it is open and which source is chosen. The choice between microphones
 * keeps its own state in a separate component, so choosing a row does not re-render the other
 * blocks.
 */
import { useState } from 'react';
import type { RecordingSource } from '#features/microphone/captureShapes.ts';
import { ActiveMicrophoneControl } from '#features/microphone/choice/ActiveMicrophoneControl.tsx';
import { MicrophoneRow } from '#features/microphone/choice/MicrophoneRow.tsx';
import { RecordingLevelBars } from '#features/microphone/levels/RecordingLevelBars.tsx';
import { RecordingLevelMeter } from '#features/microphone/levels/RecordingLevelMeter.tsx';
import { RecordingClock } from '#features/recording/dock/RecordingClock.tsx';
import { RecordingControls } from '#features/recording/dock/RecordingControls.tsx';
import { RecordingDockBody } from '#features/recording/dock/RecordingDockBody.tsx';
import { RecordingImportButton } from '#features/recording/dock/RecordingImportButton.tsx';
import { RecordingSourcePicker } from '#features/recording/dock/RecordingSourcePicker.tsx';
import { RecordingStatusBar } from '#features/recording/dock/RecordingStatusBar.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { MicIcon } from '#ui/icons/icons.ts';
import { Specimens } from './Specimens.tsx';
import { demoRetry } from './states/demoRetry.ts';

/** Sample sound levels of a person who speaks with pauses. */
const levels = Array.from({ length: 40 }, (_, moment) =>
  Math.max(0, Math.sin(moment / 3) * 0.6 + Math.sin(moment * 1.7) * 0.4),
);
/**
 * The label is reused as the title of the dock, the meta text of the status bars and the second
 * row of the microphone choice, so a change here shows in all of them.
 */
const microphone = { deviceId: 'demo', label: 'MacBook Pro Microphone' };
/**
 * Serves as the pause, stop and open handler. It changes no state, so after a click on pause the
 * props of a sample are still the ones written in the catalogue.
 */
const nothing = () => {};

/**
 * The defaults also give the props their boolean types, and a bare tag means a running recording.
 * `resuming` is passed on twice, as the state itself and as `pauseDisabled`, so pause can't be
 * toggled again while a resume is under way. Stop stays enabled in all samples.
 */
function Controls({ paused = false, resuming = false, compact = false }) {
  return (
    <RecordingControls
      showPause
      paused={paused}
      resuming={resuming}
      compact={compact}
      pauseDisabled={resuming}
      stopDisabled={false}
      onTogglePause={nothing}
      onStop={nothing}
    />
  );
}

/**
 * The outer div supplies the rounded frame and scrolls sideways when the body is wider than the
 * column. The levels passed on lie between 0 and 1: the weights 0.6 and 0.4 add up to 1, and
 * negative sums are cut to 0.
 */
const Dock = ({ mobile = false, paused = false }) => (
  <div className="flex max-w-full items-center gap-0.5 overflow-x-auto rounded-full border border-line bg-panel p-1 shadow-lg">
    <RecordingDockBody
      phase={paused ? 'paused' : 'recording'}
      mobile={mobile}
      resuming={false}
      title={microphone.label}
      elapsed={754}
      waveformLevels={levels}
      onOpen={nothing}
      onTogglePause={nothing}
      onStop={nothing}
    />
  </div>
);

/** Shows a choice between sample microphones. The user's own setting stays unchanged. */
function MicrophoneChoice() {
  const { t } = useTranslation();
  // Holds the index of the chosen row: 0 follows the system, 1 is the sample microphone. Comparing
  // each index with this single number keeps exactly one row checked.
  const [chosen, choose] = useState(0);
  return (
    <div className="vl-card grid gap-3 p-3">
      {[t('microphone.followSystem'), microphone.label].map((title, index) => (
        <MicrophoneRow
          key={title}
          name="demo-microphone"
          icon={MicIcon}
          title={title}
          checked={index === chosen}
          onChoose={() => choose(index)}
        />
      ))}
    </div>
  );
}

export function RecordingSpecimens() {
  const { t } = useTranslation();
  const [source, setSource] = useState<RecordingSource>('microphone');
  // Opened by the button and closed through `onClose`. `onSelect` stores the source but leaves
  // this flag alone, so a picker that should disappear after a choice has to call `onClose` too.
  const [choosing, setChoosing] = useState(false);
  // The level meter gets 40 levels, then the first 12, then none, which covers a long, a short and
  // an empty history. In the status bars one tone drives both parts: the clock takes it as it is,
  // while the bars are paused for 'paused' alone, so 'warning' still shows running bars. The
  // import callback turns the result of `demoRetry` into true once its promise resolves.
  return (
    <>
      <Specimens name="RecordingControls">
        <Controls />
        <Controls paused />
        <Controls paused resuming />
        <Controls compact />
      </Specimens>
      <Specimens name="RecordingStatusBar, RecordingClock, RecordingLevelBars" column="24rem">
        {(['live', 'paused', 'warning'] as const).map((tone) => (
          <RecordingStatusBar
            key={tone}
            variant="demo"
            label={t('record.dockRecording')}
            clock={
              <RecordingClock elapsed={4025} tone={tone} statusLabel={t('record.dockRecording')} />
            }
            meter={<RecordingLevelBars levels={levels} paused={tone === 'paused'} />}
            meta={microphone.label}
          />
        ))}
      </Specimens>
      <Specimens name="RecordingLevelMeter" column="20rem">
        <RecordingLevelMeter levels={levels} />
        <RecordingLevelMeter levels={levels.slice(0, 12)} paused />
        <RecordingLevelMeter levels={[]} />
      </Specimens>
      <Specimens name="RecordingDock">
        <Dock />
        <Dock paused />
        <Dock mobile />
        <Dock mobile paused />
      </Specimens>
      <div id="recording-source">
        <Specimens name="RecordingSourcePicker, RecordingImportButton">
          <Button variant="secondary" onClick={() => setChoosing(true)}>
            {t('record.source.label')}
          </Button>
          <RecordingSourcePicker
            android
            open={choosing}
            onClose={() => setChoosing(false)}
            source={source}
            onSelect={setSource}
          />
          <RecordingImportButton onImport={() => demoRetry().then(() => true)} />
        </Specimens>
      </div>
      <Specimens name="ActiveMicrophoneControl, MicrophoneRow" column="22rem">
        <div className="grid gap-3">
          <ActiveMicrophoneControl microphone={microphone} paused={false} />
          <ActiveMicrophoneControl compact paused microphone={microphone} />
        </div>
        <MicrophoneChoice />
      </Specimens>
    </>
  );
}
