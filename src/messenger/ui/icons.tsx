import type { ReactElement } from 'react';
import Svg, { Circle, Line, Path, Rect } from 'react-native-svg';

/** The messenger's pictograms: a few lines each, drawn at any size. */

interface IconProps {
  color: string;
  size?: number;
}

interface OutlineProps extends IconProps {
  /** In units of the 24 by 24 box. */
  strokeWidth?: number;
}

/** In a browser, a long text beside it would squeeze it. */
const whole = [{ flexShrink: 0 }];

const round = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;

/** Lines without a fill, on a box of 24 by 24. */
const outline = (drawing: ReactElement, usual: { size?: number; strokeWidth?: number } = {}) =>
  function OutlineIcon({ color, size = usual.size ?? 22, strokeWidth = usual.strokeWidth ?? 1.8 }: OutlineProps) {
    return (
      <Svg
        aria-hidden
        width={size}
        height={size}
        viewBox="0 0 24 24"
        style={whole}
        fill="none"
        stroke={color}
        strokeWidth={strokeWidth}
        {...round}
      >
        {drawing}
      </Svg>
    );
  };

/** A shape without an outline. */
const filled = (d: string, usualSize: number) =>
  function FilledIcon({ color, size = usualSize }: IconProps) {
    return (
      <Svg aria-hidden width={size} height={size} viewBox="0 0 24 24" style={whole}>
        <Path d={d} fill={color} />
      </Svg>
    );
  };

/** The marks under a sent message are wider than high. */
const tick = (d: string, wide: number) =>
  function TickIcon({ color, size = 13 }: IconProps) {
    return (
      <Svg
        aria-hidden
        width={size * wide}
        height={size}
        viewBox="0 0 24 16"
        style={whole}
        fill="none"
        stroke={color}
        strokeWidth={2.4}
        {...round}
      >
        <Path d={d} />
      </Svg>
    );
  };

const padlock = (
  <>
    <Rect x={5} y={11} width={14} height={9.5} rx={2.2} />
    <Path d="M8 11V7.8a4 4 0 0 1 8 0V11" />
  </>
);
const warning = <Path d="M12 4 2.9 19.6h18.2L12 4Zm0 5.8v4.4M12 16.9v.1" />;
const shoulders = 'M4.5 20c.6-3.7 3.2-5.6 7.5-5.6s6.9 1.9 7.5 5.6';
const bell = 'M6.2 16.600V11a5.8 5.8 0 0 1 11.6 0v5.600l1.5 1.900H4.700l1.5-1.900ZM10 21h4';

export const ChatIcon = outline(
  <Path d="M12 4.200c5 0 9 3.2 9 7.400S17 19 12 19c-1.1 0-2.1-.1-3.1-.4L4.3 20.300l1.1-3.700C3.9 15.3 3 13.6 3 11.600c0-4.2 4-7.4 9-7.400Z" />,
);
export const PhoneIcon = outline(
  <Path d="M6.6 3.600h2.900l1.5 4.2-2 1.500a12 12 0 0 0 5.7 5.700l1.5-2 4.2 1.500v2.900a2.3 2.3 0 0 1-2.5 2.300A16.4 16.4 0 0 1 4.3 6.100a2.3 2.3 0 0 1 2.3-2.500Z" />,
);
export const CameraIcon = outline(
  <>
    <Path d="M4.5 7.500h3l1.5-2.300h6l1.5 2.300h3A1.5 1.5 0 0 1 21 9v8.500a1.5 1.5 0 0 1-1.5 1.500h-15A1.5 1.5 0 0 1 3 17.500V9a1.5 1.5 0 0 1 1.5-1.500Z" />
    <Circle cx={12} cy={13} r={3.6} />
  </>,
);
export const SpeakerIcon = outline(
  <Path d="M4 9.500h3.500L12 5.500v13l-4.5-4H4v-5ZM15.5 9a4.3 4.3 0 0 1 0 6M18 6.500a8 8 0 0 1 0 11" />,
);
export const MailIcon = outline(
  <>
    <Rect x={3} y={5.5} width={18} height={13} rx={2} />
    <Path d="m4 7.5 8 5.7 8-5.7" />
  </>,
);
export const PlusIcon = outline(<Path d="M12 5v14M5 12h14" />, { strokeWidth: 2.6 });
export const ShieldIcon = outline(
  <Path d="M12 3.2 19.3 6v5.500c0 4.4-2.9 7.7-7.3 9.3-4.4-1.6-7.3-4.9-7.3-9.300V6L12 3.200ZM8.7 11.900l2.4 2.4 4.3-4.5" />,
);
export const CheckSingle = tick('m5.5 8.3 4.3 4.3 8.7-9.2', 1.5);
export const CheckDouble = tick('m2 8.3 4.3 4.300L15 3.400m-4.3 8.2 1.2 1L20.8 3.4', 1.7);

export function WarnCircleIcon({ color, size = 13 }: IconProps) {
  return (
    <Svg
      aria-hidden
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={2.2}
      {...round}
    >
      <Circle cx={12} cy={12} r={9} />
      <Path d="M12 7.300v5.700M12 16.500v.1" />
    </Svg>
  );
}

export const InfoIcon = outline(
  <>
    <Circle cx={12} cy={12} r={9} />
    <Path d="M12 11v5.500M12 7.500v.1" />
  </>,
  { strokeWidth: 1.9 },
);
export const SubjectIcon = outline(<Path d="M4 7h16M4 12h16M4 17h9" />, { size: 13, strokeWidth: 2 });
export const WarnTriangleIcon = outline(warning, { strokeWidth: 2 });
export const PadlockIcon = outline(padlock, { strokeWidth: 2 });
export const ExitIcon = outline(<Path d="M13 4h5.500v16H13M3.5 12H14m-3.5-3.500L14 12l-3.5 3.5" />, {
  strokeWidth: 1.7,
});
export const ChevronIcon = outline(<Path d="m9 5 7 7-7 7" />, { strokeWidth: 2.4 });
export const PlayIcon = filled(
  'M7 4.300v15.400a.8.8 0 0 0 1.2.7l12-7.700a.8.8 0 0 0 0-1.400l-12-7.700a.8.8 0 0 0-1.2.7Z',
  16,
);
export const StopIcon = filled('M8 6h8a2 2 0 0 1 2 2v8a2 2 0 0 1-2 2H8a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2Z', 16);
export const MicIcon = outline(
  <>
    <Rect x={9} y={3} width={6} height={11} rx={3} />
    <Path d="M5.5 11.500a6.5 6.5 0 0 0 13 0M12 18v3M9 21h6" />
  </>,
  { strokeWidth: 1.9 },
);
export const OneTimeIcon = outline(
  <>
    <Circle cx={12} cy={12} r={9} />
    <Path d="m10 9.3 2.3-1.700v8.8" />
  </>,
  { strokeWidth: 1.9 },
);
export const StarIcon = filled(
  'm12 2.8 2.8 6 6.5.8-4.8 4.5 1.3 6.400L12 17.300l-5.8 3.2 1.3-6.4-4.8-4.5 6.5-.8L12 2.800Z',
  15,
);
export const PersonAddIcon = outline(
  <>
    <Circle cx={10} cy={8} r={3.8} />
    <Path d="M3 20c.5-3.7 2.9-5.6 7-5.6 1.9 0 3.4.4 4.6 1.200M18.5 14.500v6M15.5 17.500h6" />
  </>,
  { strokeWidth: 1.5 },
);
export const ImageIcon = outline(
  <>
    <Rect x={3.5} y={4.5} width={17} height={15} rx={2} />
    <Circle cx={8.6} cy={9.4} r={1.5} />
    <Path d="m4 17 4.8-4.4 3.5 3 3.2-3.8 5 5" />
  </>,
);
export const EyeOffIcon = outline(
  <Path d="M4 4l16 16M9.9 6.300A9.6 9.6 0 0 1 12 6c5 0 8.3 3.6 9.5 6a14 14 0 0 1-3 3.800M6.3 7.800A14.5 14.5 0 0 0 2.5 12c1.2 2.4 4.5 6 9.5 6a9.7 9.7 0 0 0 4-.9M9.9 10a3 3 0 0 0 4.2 4.2" />,
  { strokeWidth: 1.9 },
);
export const ClockIcon = outline(
  <>
    <Circle cx={12} cy={12} r={9} />
    <Path d="M12 7v5.200l3.5 2" />
  </>,
);
export const BlockIcon = outline(
  <>
    <Circle cx={12} cy={12} r={9} />
    <Line x1={5.7} y1={5.7} x2={18.3} y2={18.3} />
  </>,
);
export const ReportIcon = outline(warning);
export const TrashIcon = outline(
  <Path d="M4.5 7h15M9.5 7V4.500h5V7M6.5 7l.9 13h9.200l.9-13M10.3 11v5.500M13.7 11v5.5" />,
);
export const QrIcon = outline(
  <>
    <Rect x={3.5} y={3.5} width={17} height={17} rx={3} />
    <Path d="M7.5 7.500h3v3h-3zM13.5 7.500h3v3h-3zM7.5 13.500h3v3h-3zM13.5 13.500h1M16.5 16.500h.1" />
  </>,
  { strokeWidth: 1.7 },
);
export const SearchIcon = outline(
  <>
    <Circle cx={10.5} cy={10.5} r={6.5} />
    <Path d="m15.5 15.5 5 5" />
  </>,
  { strokeWidth: 1.7 },
);
export const ScanIcon = outline(
  <Path d="M3.5 8V5.500a2 2 0 0 1 2-2H8M16 3.500h2.500a2 2 0 0 1 2 2V8M20.5 16v2.500a2 2 0 0 1-2 2H16M8 20.500H5.500a2 2 0 0 1-2-2V16M3.5 12h17" />,
  { strokeWidth: 1.7 },
);
export const LockIcon = outline(padlock);
export const ShoutIcon = outline(
  <Path d="M4 10v4h3l8 4.500v-13L7 10H4ZM8 14.500l1 5h2.300l-.8-3.700M18.2 9a4.3 4.3 0 0 1 0 6" />,
  { strokeWidth: 2 },
);
export const CheckIcon = outline(<Path d="m5 12.5 4.7 4.700L19 7.5" />, { strokeWidth: 2 });
export const PersonIcon = outline(
  <>
    <Circle cx={12} cy={8} r={3.9} />
    <Path d={shoulders} />
  </>,
  { strokeWidth: 1.7 },
);
export const BellOffIcon = outline(
  <Path d="M4 4l16 16M8 7a5.8 5.8 0 0 1 9.8 4v3.500M17 18.500H4.700l1.5-1.900V11c0-.6.1-1.2.3-1.800M10 21h4" />,
);
export const BellIcon = outline(<Path d={bell} />);
export const ArchiveIcon = outline(<Path d="M3.5 4.500h17V9h-17zM5 9v10.500h14V9M10 13h4" />);
export const ReadIcon = outline(<Path d="m2.5 12.5 4.2 4.2 8-8.700M12.5 16.700l9-8.7" />);
export const PencilIcon = outline(
  <Path d="M5 16.5 15.5 6l2.8 2.800L7.8 19.300H5v-2.800ZM13.5 8l2.8 2.800M12 20.500h8" />,
);
