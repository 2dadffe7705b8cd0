import Svg, { Path } from 'react-native-svg';
import { colors } from '#/ui/theme';
import { brandMark } from './brandMarks';

interface Props {
  platform: string;
  size?: number;
  color?: string;
}

export function BrandMark({ platform, size = 22, color = colors.textPrimary }: Props) {
  const mark = brandMark(platform);
  if (!mark) return null;
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" aria-hidden>
      <Path d={mark} fill={color} />
    </Svg>
  );
}
