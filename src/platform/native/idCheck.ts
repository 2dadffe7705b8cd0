import { hasNativeModule, nativeModule } from './module';

/** A rectangle in fractions of an image or a view, from its top left corner. */
export interface CropBox {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export interface DocumentAnalysis {
  /** Higher is sharper. */
  sharpness: number;
  /** 0 is none. */
  glare: number;
  /** How many lines of the machine-readable zone could be read. */
  mrzLines: number;
  /** Where that zone lies within the region. */
  mrz?: CropBox;
}

/** A face within a picture, and by how many degrees it is turned: to its left and downwards are negative. */
export interface FaceBox extends CropBox {
  yaw: number;
  pitch: number;
}

interface IdCheck {
  analyseDocument(path: string, left: number, top: number, width: number, height: number): Promise<DocumentAnalysis>;
  analyseFace(path: string): Promise<{ faces: FaceBox[] }>;
}

/** Without it the phone cannot read pictures: people take the photo by hand and turn their heads by the clock. */
export const idCheckAvailable = hasNativeModule('IdCheck');

const idCheck = nativeModule<IdCheck>('IdCheck') as IdCheck;

/** Reads one region of a picture of a passport. */
export async function analyseDocument(path: string, region: CropBox): Promise<DocumentAnalysis> {
  if (!idCheckAvailable) return { sharpness: 0, glare: 0, mrzLines: 0 };
  const { left, top, right, bottom } = region;
  return idCheck.analyseDocument(path, left, top, right - left, bottom - top);
}

export async function analyseFace(path: string): Promise<FaceBox[]> {
  if (!idCheckAvailable) return [];
  return (await idCheck.analyseFace(path)).faces;
}
