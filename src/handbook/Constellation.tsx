import type { ComponentType, ReactNode } from 'react';
import { Dimensions, Pressable, StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, G, Line, LinearGradient, RadialGradient, Rect, Stop, Text } from 'react-native-svg';
import { colors, useTheme } from '#/ui/theme';
import { constellationFor, HALO_RADIUS, NODE_RADIUS } from './constellationGeometry';
import { accentOf, type CodeDocument, chaptersOf, foundationOf, GOLD, percentOf } from './documents';
import { inkOf, SERIF } from './look';

interface Props {
  docs: readonly CodeDocument[];
  progress: ReadonlyMap<string, number>;
  onSelect(docId: string): void;
  onCentre(): void;
}

// The library's types lack `children`.
const Definitions = Defs as ComponentType<{ children?: ReactNode }>;

/** The drawing keeps the size of the window in which it was first seen. */
const place = constellationFor(Dimensions.get('window').width);
const { width, height, orbit, centre, cover } = place;

/** The documents as a drawing: the foundation's cover in the middle, the chapters around it. */
export function Constellation({ docs, progress, onSelect, onCentre }: Props) {
  const { theme } = useTheme();
  const chapters = chaptersOf(docs).map((doc, index, all) => ({ doc, ...place.chapter(index, all.length) }));
  const foundation = foundationOf(docs);
  const percentRead = (doc?: CodeDocument) => {
    const share = doc ? progress.get(doc.id) : 0;
    return share ? `${percentOf(share)}%` : null;
  };
  const nameOf = (name: string, doc?: CodeDocument) => [name, percentRead(doc)].filter(Boolean).join(', ');
  return (
    <View style={styles.sky}>
      <Svg width={width} height={height} aria-hidden>
        <Definitions>
          <LinearGradient id="foil" x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor="#f6d98a" />
            <Stop offset="0.5" stopColor="#e8b34b" />
            <Stop offset="1" stopColor="#b7842b" />
          </LinearGradient>
          <RadialGradient id="coverBody" cx="50%" cy="34%" rx="80%" ry="80%">
            <Stop offset="0" stopColor="#241b2e" />
            <Stop offset="1" stopColor="#140e1c" />
          </RadialGradient>
        </Definitions>
        <Circle
          cx={centre.x}
          cy={centre.y}
          r={orbit}
          fill="none"
          stroke={GOLD}
          strokeOpacity={0.13}
          strokeDasharray="2 6"
        />
        {/* One colour of the foil: a gradient has no room on a line that stands upright. */}
        {chapters.map(({ doc, rayFrom, rayTo }) => (
          <G key={doc.id} stroke="#e8b34b" strokeLinecap="round">
            <Line x1={rayFrom.x} y1={rayFrom.y} x2={rayTo.x} y2={rayTo.y} strokeWidth={5} strokeOpacity={0.12} />
            <Line x1={rayFrom.x} y1={rayFrom.y} x2={rayTo.x} y2={rayTo.y} strokeWidth={1.4} strokeOpacity={0.5} />
          </G>
        ))}
        {chapters.map(({ doc, node, label, percentY }) => (
          <G key={doc.id} textAnchor="middle">
            <Circle cx={node.x} cy={node.y} r={HALO_RADIUS} fill={accentOf(doc)} fillOpacity={0.05} />
            <Circle cx={node.x} cy={node.y} r={NODE_RADIUS} fill="#15101d" stroke={accentOf(doc)} strokeWidth={1.4} />
            <Text x={node.x} y={node.y + 3} fill={accentOf(doc)} fontSize={18} fontFamily={SERIF} fontWeight="600">
              {doc.chapter}
            </Text>
            <Text x={label.x} y={label.y} fill={theme.textPrimary} fontSize={10.5} fontWeight="600">
              {doc.title}
            </Text>
            {percentRead(doc) && (
              <Text x={label.x} y={percentY} fill={inkOf(GOLD, theme)} fontSize={9}>
                {percentRead(doc)}
              </Text>
            )}
          </G>
        ))}
        <Circle cx={centre.x} cy={centre.y} r={0.58 * cover.height} fill={GOLD} fillOpacity={0.05} />
        <Rect
          x={centre.x - cover.width / 2}
          y={centre.y - cover.height / 2}
          width={cover.width}
          height={cover.height}
          rx={9}
          fill="url(#coverBody)"
          stroke="url(#foil)"
          strokeWidth={2.5}
        />
        <G textAnchor="middle">
          {/* The cover is dark by day, too. */}
          <Text x={centre.x} y={centre.y - 8} fill={colors.textPrimary} fontSize={16} fontFamily={SERIF}>
            The
          </Text>
          <Text x={centre.x} y={centre.y + 12} fill={colors.textPrimary} fontSize={16} fontFamily={SERIF}>
            Basics
          </Text>
          <Text x={centre.x} y={centre.y + cover.height / 2 - 14} fill="url(#foil)" fontSize={7} letterSpacing={1.5}>
            START HERE
          </Text>
          {percentRead(foundation) && (
            <Text x={centre.x} y={centre.y + cover.height / 2 - 4} fill={GOLD} fontSize={7.5}>
              {percentRead(foundation)}
            </Text>
          )}
        </G>
      </Svg>
      <Pressable
        role="button"
        aria-label={nameOf('The Basics', foundation)}
        onPress={onCentre}
        style={({ pressed }) => [styles.cover, pressed && styles.coverPressed]}
      />
      {chapters.map(({ doc, node }) => (
        <Pressable
          key={doc.id}
          role="button"
          aria-label={nameOf(doc.title, doc)}
          onPress={() => onSelect(doc.id)}
          style={({ pressed }) => [
            styles.node,
            { left: node.x - NODE_RADIUS, top: node.y - NODE_RADIUS },
            pressed && styles.nodePressed,
          ]}
        />
      ))}
    </View>
  );
}

// The pressed areas are transparent: they dim what lies under them with the sky's own colour.
const styles = StyleSheet.create({
  sky: { width, height },
  cover: {
    position: 'absolute',
    left: centre.x - cover.width / 2,
    top: centre.y - cover.height / 2,
    width: cover.width,
    height: cover.height,
    borderRadius: 9,
  },
  coverPressed: { backgroundColor: 'rgba(23,20,28,0.15)' },
  node: { position: 'absolute', width: 2 * NODE_RADIUS, height: 2 * NODE_RADIUS, borderRadius: NODE_RADIUS },
  nodePressed: { backgroundColor: 'rgba(23,20,28,0.3)' },
});
