import { programSize } from '../compositor/picture.ts';
import type { CaptureId, MixedVideo } from './pushClient.ts';

const { width, height } = programSize;
const whole = { x: width / 2, y: height / 2, width, height };
const corner = { x: 1096, y: 606, width: 320, height: 180 };

/** Returns the places of camera and screen. A shared screen fills the picture, with the camera in its corner. */
export const mixingLayout = (camera?: CaptureId, screen?: CaptureId): MixedVideo[] => [
  ...(screen ? [{ id: screen, ...whole, zOrder: 0 }] : []),
  ...(camera ? [{ id: camera, ...(screen ? corner : whole), zOrder: 1 }] : []),
];
