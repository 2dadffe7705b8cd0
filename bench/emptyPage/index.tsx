import 'expo';
import { useEffect } from 'react';
import { AppRegistry, Text, View } from 'react-native';

/** What the toolkit itself needs to start: one line of text. */
function EmptyPage() {
  useEffect(() => {
    performance.mark('app-ready');
  }, []);
  return (
    <View>
      <Text>Ready</Text>
    </View>
  );
}

AppRegistry.registerComponent('EmptyPage', () => EmptyPage);
AppRegistry.runApplication('EmptyPage', { rootTag: document.getElementById('root') });
