import { type PictureLayout, programSize } from './picture.ts';

const width = Math.round(programSize.width * 0.26);
const height = Math.round((width * 9) / 16);
const margin = 24;

const whole = { x: 0, y: 0, ...programSize };
/** The camera beside a shared screen. */
const corner = {
  x: programSize.width - margin - width,
  y: programSize.height - margin - height,
  width,
  height,
};

const screen = { id: 'screen', place: whole };

/** The screen with the camera in its corner, or what there is of the two. */
export const programLayouts: PictureLayout[] = [
  [screen, { id: 'camera', place: corner, isCropped: true, border: 4 }],
  [screen],
  [{ id: 'camera', place: whole }],
];
