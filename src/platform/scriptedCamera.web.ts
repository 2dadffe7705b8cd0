import type { Facing } from './camera.types';
import type { DocumentAnalysis, FaceBox } from './native/idCheck';

export const isCameraScripted = window.phoneLaunch?.camera === 'scripted';

/** A camera as high as a passport photo wants it, and half of that for a face. */
const PAPER = { back: { width: 1536, height: 2048 }, front: { width: 768, height: 1024 } };
const FRAMES_PER_SECOND = 15;

type Paper = CanvasRenderingContext2D;

/** Controls the scripted camera and what the phone reads from its pictures: `window.phone.camera`. */
export const scriptedCamera = {
  isAllowed: true,
  /** Paints what the camera sees. Without it: a made-up passport on a table, or a face. */
  scene: undefined as ((paper: Paper, facing: Facing) => void) | undefined,
  /** What the phone reads from each picture of a document, until told otherwise. */
  document: {
    sharpness: 90,
    glare: 0,
    mrzLines: 2,
    mrz: { left: 0.04, top: 0.74, right: 0.96, bottom: 0.95 },
  } as DocumentAnalysis,
  /** The faces that it finds in each picture. */
  faces: [{ left: 0.25, top: 0.2, right: 0.75, bottom: 0.8, yaw: 0, pitch: 0 }] as FaceBox[],
  /** What the next recording does: it runs, does not begin, or never gives its file. */
  recording: 'runs' as 'runs' | 'refused' | 'lost',
  /** Holds a QR code in front of a camera that looks for one. */
  showCode: (_text: string) => {},
  /** Ends the recording that runs, as a phone does when something else needs the camera. */
  endRecording: () => {},
};

/** What the scripted camera sees, as a moving picture. */
export function scriptedStream(facing: Facing): MediaStream {
  const canvas = Object.assign(document.createElement('canvas'), PAPER[facing]);
  const paper = canvas.getContext('2d') as Paper;
  const paint = () => (scriptedCamera.scene ?? (facing === 'back' ? paintPassport : paintFace))(paper, facing);
  paint();
  const stream = canvas.captureStream(FRAMES_PER_SECOND);
  const timer = setInterval(() => {
    if (stream.active) paint();
    else clearInterval(timer);
  }, 1000 / FRAMES_PER_SECOND);
  return stream;
}

function paintPassport(paper: Paper) {
  const { width, height } = paper.canvas;
  paper.fillStyle = '#5b4a3c';
  paper.fillRect(0, 0, width, height);

  const page = { x: width * 0.13, y: height * 0.316, width: width * 0.74, height: height * 0.368 };
  paper.fillStyle = '#e9e2d0';
  paper.beginPath();
  paper.roundRect(page.x, page.y, page.width, page.height, 28);
  paper.fill();

  paper.fillStyle = '#b9b2a4';
  paper.fillRect(page.x + 50, page.y + 120, 270, 350);
  paper.fillStyle = '#2c2f3a';
  paper.font = '600 42px sans-serif';
  paper.fillText('SPECIMEN', page.x + 50, page.y + 82);
  paper.font = '32px sans-serif';
  for (const [line, text] of ['EXAMPLE', 'ROBIN', '17 MAY 1990', 'NOWHERE', '01 JAN 2031'].entries()) {
    paper.fillText(text, page.x + 370, page.y + 155 + line * 72);
  }
  paper.font = '39px monospace';
  for (const [line, text] of ['P<XXXEXAMPLE<<ROBIN', '000000000<XXX9005170X3101017'].entries()) {
    paper.fillText(text.padEnd(44, '<'), page.x + 50, page.y + 610 + line * 65, page.width - 100);
  }
}

function paintFace(paper: Paper) {
  const { width, height } = paper.canvas;
  paper.fillStyle = '#6d7f8a';
  paper.fillRect(0, 0, width, height);
  const oval = (color: string, x: number, y: number, across: number, down: number) => {
    paper.fillStyle = color;
    paper.beginPath();
    paper.ellipse(width * x, height * y, width * across, height * down, 0, 0, 2 * Math.PI);
    paper.fill();
  };
  oval('#3a2c28', 0.5, 0.42, 0.31, 0.31);
  oval('#49566a', 0.5, 1.02, 0.48, 0.26);
  oval('#c99a7c', 0.5, 0.48, 0.25, 0.28);
  // Blinking shows that the picture moves.
  const isBlinking = Date.now() % 3000 < 150;
  for (const x of [0.4, 0.6]) oval('#2b211f', x, 0.45, 0.028, isBlinking ? 0.003 : 0.016);
  oval('#9c5a52', 0.5, 0.61, 0.075, 0.011);
}
