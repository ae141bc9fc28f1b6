import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import type { MomentDetail } from '../../momentDetail.ts';

/** The files of a moment, to open or to save. */
export const MomentAttachments: FunctionComponent<{ detail: MomentDetail }> = () => null;
