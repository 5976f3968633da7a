package com.varnel.lumeno;

import android.os.Bundle;
import androidx.activity.EdgeToEdge;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        super.onCreate(savedInstanceState);
        // Before Android 15 the app draws beneath the system's bars only when it asks for that.
        EdgeToEdge.enable(this);
    }
}
