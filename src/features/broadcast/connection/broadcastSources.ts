import { stopStreamTracks } from '#features/microphone/devices/devices.ts';
import { shareAgain } from '../openScreen.ts';
import type { ConferencePushPublisher } from '../push/pushPublisher.ts';
import { type ConferenceMediaState, isLive } from './mediaState.ts';
import type { SourceControls } from './sendInRoom.ts';

type VideoSource = 'camera' | 'screen';

const flags = { camera: 'cameraEnabled', screen: 'screenShareEnabled' } as const;
const switches = { camera: 'setCameraEnabled', screen: 'setScreenShareEnabled' } as const;

interface SourceListener {
  /** Called when the state that the organizer sees has changed, with the changes that only this class knows. */
  onChange: (change?: Partial<ConferenceMediaState>) => void;
  /** Called when the kept screen has changed while there is no connection. */
  onKeptScreen: (screen?: MediaStream) => void;
}

/** Turns the organizer's camera and screen on and off, and turns them on again after a lost connection. */
export class BroadcastSources {
  /** Turns the sources on and off for the audience. Undefined while there is no connection. */
  controls?: SourceControls;
  /** Sources that are turned on as soon as there is a connection, unless the organizer turns them off first. */
  readonly #toRestore = new Set<VideoSource>();
  /** Sources that are being turned on or off. */
  readonly #switching = new Set<VideoSource>();
  /** The screen of the lost connection. It stays open, so that the organizer doesn't have to choose it again. */
  #keptScreen?: MediaStream;

  constructor(private readonly listener: SourceListener) {}

  /** Forgets the sources of the last broadcast, so that nobody is filmed by surprise. */
  reset(): void {
    this.#toRestore.clear();
    this.#switching.clear();
  }

  /** Returns the state that the organizer sees. In it, the sources that will be restored are already on. */
  withRestored(state: ConferenceMediaState): ConferenceMediaState {
    if (!isLive(state)) return state;
    const restored = Object.fromEntries(
      [...this.#toRestore].map((source) => [flags[source], true]),
    );
    return { ...state, ...restored, waiting: [...this.#switching] };
  }

  /** Remembers the sources of a lost connection, so that the next one can restore them. */
  keepLost(lost: ConferencePushPublisher): void {
    this.controls = undefined;
    this.#switching.clear();
    if (lost.snapshot().cameraEnabled) this.#toRestore.add('camera');
    const { screen } = lost.pictures();
    if (screen) this.#keepScreen(screen.clone());
    this.listener.onKeptScreen(this.#keptScreen);
  }

  #keepScreen(screen: MediaStream): void {
    this.#toRestore.add('screen');
    this.#keptScreen = screen;
    screen.getVideoTracks()[0]?.addEventListener('ended', () => {
      if (this.#keptScreen === screen) this.#leaveOff('screen');
    });
  }

  #closeKeptScreen(): void {
    if (this.#keptScreen) stopStreamTracks(this.#keptScreen);
    this.#keptScreen = undefined;
  }

  /** Called when the connection has ended for good. Also closes the kept screen, because it can't be restored. */
  close(): void {
    this.controls = undefined;
    this.#closeKeptScreen();
  }

  /** Turns on the sources that were visible before the connection broke. */
  async restore(): Promise<void> {
    const { controls } = this;
    if (this.#toRestore.has('camera')) await this.turn('camera', true);
    // The connection has ended, or was lost again. After a loss, the next connection restores the screen.
    if (this.controls !== controls) return;
    const screen = this.#keptScreen;
    this.#keptScreen = undefined;
    if (screen?.active) await shareAgain(screen, () => this.turn('screen', true));
    else this.#leaveOff('screen');
  }

  /** Leaves the sources off that would be restored. */
  leaveAllOff(): void {
    for (const source of this.#toRestore) this.#leaveOff(source);
  }

  #leaveOff(source: VideoSource): void {
    this.#toRestore.delete(source);
    if (source === 'screen') this.#closeKeptScreen();
    if (!this.controls) this.listener.onKeptScreen(this.#keptScreen);
    this.listener.onChange();
  }

  /** Turns a source on or off. Without a connection, no source can be turned on. */
  async turn(source: VideoSource, isOn: boolean): Promise<void> {
    const isRestoring = this.#toRestore.has(source);
    if (isRestoring && !isOn) return this.#leaveOff(source);
    const { controls } = this;
    if (!controls) return;
    this.#switching.add(source);
    this.listener.onChange({ error: undefined, errorKind: undefined });
    let failure: Partial<ConferenceMediaState> | undefined;
    try {
      await controls[switches[source]](isOn);
    } catch (error) {
      failure = { error, errorKind: 'device' };
    }
    // The connection was lost while the source was being turned on or off.
    if (this.controls !== controls) return;
    // The organizer has turned a source off while it was being restored.
    const isGivenUp = isRestoring && !this.#toRestore.delete(source);
    if (isGivenUp) await controls[switches[source]](false).catch(() => {});
    this.#switching.delete(source);
    this.listener.onChange(failure);
  }
}
