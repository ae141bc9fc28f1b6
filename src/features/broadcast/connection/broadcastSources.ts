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

/** Turns the organizer's camera and screen on and off, and turns them on again after a lost connection or a reload. */
export class BroadcastSources {
  /** Undefined while there is no connection to the audience. */
  controls?: SourceControls;
  /** Sources that are turned on as soon as there is a connection, unless the organizer turns them off first. */
  readonly #returning = new Set<VideoSource>();
  /** Sources that are being turned on or off. */
  readonly #waiting = new Set<VideoSource>();
  /** The screen of the lost connection. It stays open, so that the organizer doesn't have to choose it again. */
  #keptScreen?: MediaStream;

  constructor(private readonly listener: SourceListener) {}

  /** Forgets the sources of the last broadcast. `hasCamera` is set if the camera was on before a reload. */
  begin(hasCamera = false): void {
    this.#returning.clear();
    this.#waiting.clear();
    if (hasCamera) this.#returning.add('camera');
  }

  /** Returns the state that the organizer sees. In it, returning sources are already on. */
  shownIn(state: ConferenceMediaState): ConferenceMediaState {
    if (!isLive(state)) return state;
    const returning = [...this.#returning].map((source) => [flags[source], true]);
    return { ...state, ...Object.fromEntries(returning), waiting: [...this.#waiting] };
  }

  /** Keeps the sources of a lost connection, so that they can return with the next one. */
  keep(lost: ConferencePushPublisher): void {
    this.controls = undefined;
    this.#waiting.clear();
    if (lost.snapshot().cameraEnabled) this.#returning.add('camera');
    const { screen } = lost.pictures();
    if (screen) this.#keepScreen(screen.clone());
    this.listener.onKeptScreen(this.#keptScreen);
  }

  #keepScreen(screen: MediaStream): void {
    this.#returning.add('screen');
    this.#keptScreen = screen;
    screen.getVideoTracks()[0]?.addEventListener('ended', () => {
      if (this.#keptScreen === screen) this.#giveUp('screen');
    });
  }

  #closeKeptScreen(): void {
    if (this.#keptScreen) stopStreamTracks(this.#keptScreen);
    this.#keptScreen = undefined;
  }

  /** Called when the connection has ended for good. Also closes the kept screen, because it can't return. */
  end(): void {
    this.controls = undefined;
    this.#closeKeptScreen();
  }

  /** Turns on the sources that were visible before the connection broke. */
  async comeBack(): Promise<void> {
    const { controls } = this;
    if (this.#returning.has('camera')) await this.turn('camera', true);
    // The connection has ended, or was lost again. After a loss, the screen returns with the next connection.
    if (this.controls !== controls) return;
    const screen = this.#keptScreen;
    this.#keptScreen = undefined;
    if (screen?.active) await shareAgain(screen, () => this.turn('screen', true));
    else this.#giveUp('screen');
  }

  /** Leaves all returning sources off. */
  giveUpAll(): void {
    for (const source of this.#returning) this.#giveUp(source);
  }

  #giveUp(source: VideoSource): void {
    this.#returning.delete(source);
    if (source === 'screen') this.#closeKeptScreen();
    if (!this.controls) this.listener.onKeptScreen(this.#keptScreen);
    this.listener.onChange();
  }

  /** Turns a source on or off, and returns whether that worked. Without a connection, no source can be turned on. */
  async turn(source: VideoSource, isOn: boolean): Promise<boolean> {
    const isReturning = this.#returning.has(source);
    if (isReturning && !isOn) {
      this.#giveUp(source);
      return true;
    }
    const { controls } = this;
    if (!controls) return false;
    this.#waiting.add(source);
    this.listener.onChange({ error: undefined, errorKind: undefined });
    let failure: Partial<ConferenceMediaState> | undefined;
    try {
      await controls[switches[source]](isOn);
    } catch (error) {
      failure = { error, errorKind: 'device' };
    }
    // The connection was lost while the source was being turned on or off.
    if (this.controls !== controls) return false;
    // The organizer has turned a returning source off while it was being turned on.
    const isGivenUp = isReturning && !this.#returning.delete(source);
    if (isGivenUp) await controls[switches[source]](false).catch(() => {});
    this.#waiting.delete(source);
    this.listener.onChange(failure);
    return !failure && !isGivenUp;
  }
}
